// A busy night on a split screen: 10,000 nodes, half of them pictures of 60 kinds in four materials, seen by
// four views at once.
#include "benches/Bench.h"
#include "engine/render/Camera.h"
#include "engine/render/Canvas.h"
#include "engine/render/Drawn.h"
#include "engine/render/Renderer.h"
#include "engine/render/View.h"

namespace {
struct Picture : Drawn {
    NODE(Picture, Drawn)
public:
    Shared<Texture> texture;
    void draw(Canvas& canvas) const override {
        // The source starts at the texture's origin and spans at most 24 by 24: a texture of 16 by
        // 40 gives 16 by 24.
        canvas.picture(texture, {-12, -12, 24, 24}, {{}, Vec2(texture->size()).min({24, 24})});
    }
    // Has to match the square that draw fills, so change both together.
    std::optional<Rect> extent() const override { return Rect({-12, -12}, {24, 24}); }
};
REGISTER(Picture, c) { (void)c; }

// Goes down into folders and appends to `found`. The path must begin with "art/": substr drops
// these four characters and the ".png", so "art/content/a.png" is loaded as "content/a".
void gather(const Folder& files, const std::string& folder, std::vector<Shared<Texture>>& found) {
    for (auto& name : files.list(folder)) {
        std::string path = folder + "/" + name;
        if (files.isFolder(path))
            gather(files, path, found);
        else if (path.ends_with(".png"))
            found.push_back(Texture::load(path.substr(4, path.size() - 8)));
    }
}
} // namespace

BENCH(render) {
    Program program({.files = Files::besideProgram("kolv-benches"), .window = true, .seed = 1});
    std::vector<Shared<Texture>> pictures;
    gather(program.settings.files.made, "art/content", pictures);
    // Large pictures belong to rare effects, so they are left out.
    std::erase_if(pictures, [](auto& each) { return each->size().x > 512 || each->size().y > 512; });
    // At least one picture must remain, because their number is a divisor below.
    pictures.resize(std::min<size_t>(pictures.size(), 60));
    // The first entry stays empty, so some kinds are drawn without a material of their own.
    std::vector<Shared<Material>> materials(1);
    for (auto shader : {"palette", "palette_unmodulated", "palette_greyscale"}) {
        Material material;
        material.shader = shader;
        materials.push_back(std::move(material));
    }

    auto world = program.root()->add(make<View>());
    // The first pass sets up `world` itself. The other three views show its nodes, so each node is
    // added only once.
    for (int i = 0; i < 4; ++i) {
        auto view = i ? program.root()->add(make<View>()) : world;
        view->setSize({960, 540}, {1920, 1080});
        if (i) view->showWorldOf(world);
        view->draws = View::Draws::Always;
        auto camera = view->add(make<Camera>());
        camera->setPosition(Vec2(480 + 100 * i, 270));
        camera->setZoom({2, 2});
    }
    // Each thing has two pictures side by side in the tree, as in the game's scenes, and is within sight of a
    // view.
    Random random(7);
    // Four nodes for each thing, two of them pictures: 2,500 things make 10,000 nodes and 5,000
    // pictures.
    for (int i = 0; i < 2500; ++i) {
        auto thing = world->add(make<Node2D>());
        thing->setPosition({random.real(0, 1260), random.real(0, 540)});
        thing->add(make<Node2D>());
        int kind = int(random.whole(0, int(pictures.size()) - 1));
        for (int part = 0; part < 2; ++part) {
            auto picture = thing->add(make<Picture>());
            // The second part takes the next kind, and kind 59 of 60 wraps round to 0. Both parts
            // share a material.
            picture->texture = pictures[size_t(kind + part) % pictures.size()];
            picture->setMaterial(materials[size_t(kind % 4)]);
            picture->setRotation(part * 0.3);
        }
    }

    auto& renderer = program.room<Renderer>();
    // The least of 20 frames counts, which leaves out the first frame's extra work and chance
    // delays.
    double preparing = 1e9;
    for (int i = 0; i < 20; ++i) {
        program.frame(0);
        preparing = std::min(preparing, renderer.figures().preparing);
    }
    atMost("5,000 sprites of 10,000 nodes in 4 views", preparing, "ms", 4);
    atMost("their draw calls", renderer.figures().drawCalls, "", 400);
}
