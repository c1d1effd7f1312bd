/*
 * Keeps the newest log lines in memory and, on request, writes them below a message into a new
 * text file.
 */
#include "systems/telemetry/CrashReports.h"
#include "engine/io/Files.h"
#include "engine/io/Packing.h"
#include "engine/scene/Program.h"

REGISTER(CrashReportsService, c) {}

void CrashReportsService::rememberLog() {
    constexpr size_t MOST_LINES = 2000;
    Program::current->log.listen([this](Log::Level, std::string_view line) {
        std::scoped_lock lock(busy);
        lines.emplace_back(line);
        if (lines.size() > MOST_LINES) lines.pop_front();
    });
}

void CrashReportsService::onLeave() {
    if (!lines.empty()) Program::current->log.listen({});
}

std::string CrashReportsService::send(std::string_view message) {
    std::string id = makeUuid(), text(message);
    {
        std::scoped_lock lock(busy);
        // The lock covers only this copying, so other threads can go on logging while the file is
        // written.
        for (auto& line : lines) text += "\n" + line;
    }
    const Folder& player = Program::current->settings.files.player;
    player.makeFolder("reports");
    // A true result of writeText means failure here.
    return player.writeText("reports/" + id + ".txt", text) ? "" : id;
}
