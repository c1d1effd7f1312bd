/*
 * Connects the session store to the lists, chart and event grid of the tool. Choosing an entry
 * calls its function in `openers`, which gets the text from the network or the cache; the text
 * ends in `showEntry`, which parses it into `session` and `runs` and redraws the view that
 * `asText` selects. The entry list is filled either by a page of the store's listing or by the
 * cached files of one version, and both ways rebuild `openers` in step with the rows. `page` and
 * `maxPage` serve the store's listing alone.
 */
#include "tool/SessionViewer/SessionViewer.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/io/Json.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/Toggle.h"
#include "systems/audio/Audio.h"
#include "systems/telemetry/Backend.h"
#include "tool/SessionViewer/RunChart.h"
#include "tool/SessionViewer/SessionStore.h"

REGISTER(SessionViewer, c) {}

// The beginning of a session's name: "ab-cde" for "ab-cde_one.txt".
static std::string shortName(const std::string& name) {
    // Keeps three characters after the hyphen, or the first three of a name without one. The cut
    // at "_" then shortens brief names: "ab-c_one.txt" gives "ab-c_o", then "ab-c".
    size_t hyphen = name.find('-');
    std::string start = name.substr(0, hyphen == name.npos ? 3 : hyphen + 4);
    return start.substr(0, start.rfind('_'));
}

void SessionViewer::onBuilt() {
    Super::onBuilt();
    store = add(make<SessionStore>());
    entries = descendant<ItemList>("Entries");
    runButtons = descendant<ItemList>("Runs");
    chart = descendant<RunChart>("Chart");
    // These connections must exist before `onReady` sends the first requests, or their answers
    // would reach nobody.
    store->told.connect(this, &SessionViewer::tell);
    store->failed.connect(this, &SessionViewer::refuse);
    store->received.connect(this, &SessionViewer::showEntry);
    store->counted.connect(this, [this](int pages) {
        // The count and the first page are asked for separately and may come in either order, so
        // the page buttons are set again here.
        maxPage = pages;
        showPages();
    });
    store->listed.connect(this, [this](const std::vector<SessionStore::Entry>& listed) {
        // Rows and `openers` share their indices. Clear and fill them together, or a row would
        // open another session.
        entries->clear(), openers.clear();
        for (auto& entry : listed) {
            dressed(entries->addItem(shortName(entry.name)));
            // The address is copied into the function, since `listed` is gone by the time a row is
            // pressed.
            openers.push_back([this, address = entry.address] { store->show(address); });
        }
        tell(formatted("%s sessions", int64_t(listed.size())));
    });
    entries->chosen.connect(this, [this](size_t item) {
        Audio->sound("gui_select");
        chosen = item;
        // An empty list passes as a session without runs, so the former chart or events don't
        // stand under the new choice while it loads or if loading fails.
        showEntry("[]"); // shows nothing until the chosen session has been loaded
        openers[item]();
    });
    runButtons->chosen.connect(this, &SessionViewer::plotRun);
    press("Previous", [this] { choosePage(page - 1); });
    press("Next", [this] { choosePage(page + 1); });
    press("DownloadAllButton", [this] {
        descendant<Button>("DownloadAllButton")->setDisabled(true);
        store->downloadAll();
    });
    for (bool text : {false, true})
        press(text ? "TextButton" : "ChartsButton", [this, text] {
            asText = text;
            asText ? showEntryAsEventList() : showEntryAsChart();
        });
    // `resolution` is milliseconds per pixel, so a smaller value magnifies: from 1000 to 500, a
    // minute grows from 60 to 120 pixels.
    press("ZoomIn", [this] { zoom(0.5); });
    press("ZoomOut", [this] { zoom(2); });
    onKey("ui_up", [this] { step(-1); });
    onKey("ui_down", [this] { step(1); });
}

void SessionViewer::onReady() {
    Super::onReady();
    auto versions = descendant<ItemList>("Versions");
    // Reads the index that the last grouping wrote. Without that file the list of versions stays
    // empty.
    Dict files = store->filesByVersion();
    std::vector<List> groups;
    for (auto& [version, names] : files) {
        dressed(versions->addItem(version.text()));
        groups.push_back(names.list());
    }
    // `groups` is captured by copy because the local one ends with this method. Its order is that
    // of the rows, so `item` fits both.
    versions->chosen.connect(this, [this, groups](size_t item) { showCached(groups[item]); });
    if (Backend->address.empty()) tell("There is no store: choose a version to see what is here");
    choosePage(0);
    store->askCount();
}

// ---- the listing ----

void SessionViewer::choosePage(int wanted) {
    page = wanted;
    store->askPage(page);
    showPages();
}
void SessionViewer::showPages() {
    descendant<Button>("Previous")->setDisabled(page == 0);
    // `page` counts from 0, `maxPage` is a number of pages: of 3 pages, page 2 is the last. Until
    // the count comes `maxPage` is 0, which keeps Next disabled.
    descendant<Button>("Next")->setDisabled(page + 1 >= maxPage);
    descendant<Label>("Page")->setText(formatted("%s of %s", page + 1, maxPage));
}

void SessionViewer::showCached(const List& names) {
    entries->clear(), openers.clear();
    for (auto& name : names) {
        // Shows the part before the hyphen; a name without one is shown whole, since npos then
        // serves as the length.
        dressed(entries->addItem(name.text().substr(0, name.text().find('-'))));
        openers.push_back([this, name = name.text()] {
            if (auto text = store->cached(name)) showEntry(*text);
        });
    }
    descendant<Label>("Page")->setText(formatted("%s sessions", int64_t(names.size())));
    // A version's files are listed all at once, so there are no pages to turn.
    for (auto button : {"Previous", "Next"}) descendant<Button>(button)->hide();
    // Pressing the first row opens it as a click would, through `chosen` and `openers`. An empty
    // group has no row 0, hence the test.
    if (!openers.empty()) entries->item(0)->press();
}

void SessionViewer::step(int way) {
    // Unsigned arithmetic lets one comparison guard both ends: a step of -1 from row 0 wraps to
    // the largest size_t and is refused like a step past the last row.
    size_t next = chosen + size_t(way);
    if (next < openers.size()) entries->item(next)->press();
}

// ---- one session ----

void SessionViewer::showEntry(const std::string& text) {
    Value found = fromJson(text);
    // Returns before anything is changed, so a bad text leaves the earlier session in place.
    if (!found.isList()) return refuse("That is no session");
    session = found.list();
    runs = BackendService::parseRunsFromSession(session);
    runButtons->clear();
    for (auto& run : runs) {
        std::string state = run.dict().get("state").text();
        // The number is taken before the new button is added, hence the 1: with two buttons
        // present the next is "Run 3".
        dressed(runButtons->addItem("Run " + std::to_string(runButtons->children().size() + 1) +
                                    (state.empty() ? "" : ": " + state)));
    }
    // The old index might lie beyond the new session's runs, so it is reset before the chart uses
    // it.
    currentRun = 0;
    asText ? showEntryAsEventList() : showEntryAsChart();
}

void SessionViewer::showEntryAsChart() {
    descendant<Control>("ChartScroll")->show();
    descendant<Control>("EventScroll")->hide();
    chart->setVisible(!runs.empty());
    // Pressing the button leads to `plotRun` by way of `chosen`. When switching back from the
    // event list, this brings back the run that was last plotted.
    if (!runs.empty()) return runButtons->item(currentRun)->press();
    descendant<Label>("Facts")->setText("");
    tell("no new runs");
}

void SessionViewer::plotRun(size_t index) {
    currentRun = index;
    Dict run = runs[index].dict(), meta = run.get("meta").dict(), date = meta.get("date").dict();
    chart->plotRun(run);
    dressed(chart);
    std::string state = run.get("state").text();
    descendant<Label>("Facts")->setText(
        formatted("Duration: %.0fm\nResult: %s\nVersion: %s\nPlatform: %s\n%02d/%02d/%d %02d:%02d",
                  run.get("duration", 1.0) / 60000, state.empty() ? "unknown" : state,
                  meta.get("version", "unknown"), meta.get("platform_name", "unknown"), date.get("day", 0),
                  date.get("month", 0), date.get("year", 0), date.get("hour", 0), date.get("minute", 0)));
}
void SessionViewer::zoom(double factor) {
    chart->resolution *= factor;
    // The chart's points are worked out in pixels when a run is plotted, so a new resolution needs
    // a new plot.
    if (!runs.empty()) plotRun(currentRun);
}

void SessionViewer::showEntryAsEventList() {
    descendant<Control>("ChartScroll")->hide();
    descendant<Control>("EventScroll")->show();
    auto grid = descendant("Events");
    while (!grid->children().empty()) grid->children().back()->freeNow();
    List events = session;
    // Events without an id count as -1 and come first. The stable sort leaves events with equal
    // ids in their recorded order.
    std::stable_sort(events.begin(), events.end(), [](const Value& a, const Value& b) {
        return a.dict().get("id", -1) < b.dict().get("id", -1);
    });
    for (auto& entry : events) {
        Dict event = entry.dict();
        std::string type = event.get("type").text(),
                    data = event.has("data") ? toPlain(event.get("data")) : "";
        // Each event adds four labels in this order: id, type, time, data. Absent data still adds
        // an empty label, so that later cells don't shift. A time of 12400 ms reads "12s".
        for (auto& cell : {std::to_string(event.get("id", -1)),
                           type.empty() ? "missing" : replaced(lowerCase(type), "_", " "),
                           formatted("%.0fs", event.get("time", 0.0) / 1000), data}) {
            auto label = grid->add(make<Label>());
            // Recorded text is data and must appear as it stands, not be looked up as a phrase to
            // translate.
            label->setTranslates(false);
            label->setText(cell);
        }
    }
    dressed(grid);
}
