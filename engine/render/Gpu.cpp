/*
 * Draws lists of triangles into the textures of views through OpenGL. Once a frame, load puts the
 * corners and indices of all lists into two shared buffers; then, for each view, begin chooses the
 * texture, draw goes through the batches, and read or show takes the result. Textures are sent to
 * the card when they are first needed. The methods share OpenGL's own state, such as the bound
 * framebuffer and the scissor, so their order matters: after read or show, begin must come before
 * more drawing.
 */
#include "engine/render/Gpu.h"
#include "engine/render/Pixels.h"
#include "engine/render/View.h"
#include "engine/scene/Program.h"
#include <epoxy/gl.h>

// Textures may be freed at any time; the graphics card frees its part at the next frame.
struct Gpu::Dead {
    std::vector<unsigned> textures, frames;
};

struct Texture::Uploaded {
    // Shared, so that the lists still exist when a texture outlives the Gpu.
    std::shared_ptr<Gpu::Dead> dead;
    unsigned number = 0, frame = 0; // frame: the framebuffer of a view's picture, else 0
    Vec2i size;
    Image::Format format = Image::Format::Rgba;

    ~Uploaded() {
        dead->textures.push_back(number);
        if (frame) dead->frames.push_back(frame);
    }
};

Gpu::Gpu() : dead(std::make_shared<Dead>()) {
    glGenVertexArrays(1, &corners);
    // This vertex array and both buffers stay bound from here on: load fills whatever is bound,
    // and the draw calls name no buffer.
    glBindVertexArray(corners);
    glGenBuffers(1, &cornerBuffer);
    glGenBuffers(1, &indexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, cornerBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    using Corner = Canvas::Corner;
    auto part = [](unsigned place, int numbers, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, numbers, GL_FLOAT, false, sizeof(Corner),
                              reinterpret_cast<void*>(offset));
    };
    part(0, 2, offsetof(Corner, position));
    part(1, 2, offsetof(Corner, uv));
    part(2, 4, offsetof(Corner, colour));

    glGenSamplers(std::size(samplers), samplers);
    for (unsigned i = 0; i < std::size(samplers); ++i) { // bits: smooth, repeats sideways, up and down
        int near = i & 1 ? GL_LINEAR : GL_NEAREST;
        glSamplerParameteri(samplers[i], GL_TEXTURE_MAG_FILTER, near);
        glSamplerParameteri(samplers[i], GL_TEXTURE_MIN_FILTER, near);
        glSamplerParameteri(samplers[i], GL_TEXTURE_WRAP_S, i & 2 ? GL_REPEAT : GL_CLAMP_TO_EDGE);
        glSamplerParameteri(samplers[i], GL_TEXTURE_WRAP_T, i & 4 ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    }
    Image pixel(1, 1);
    pixel.fill(Colour::WHITE);
    white = Texture::of(std::move(pixel));
    transparent = Texture::of(Image(1, 1));
    glEnable(GL_BLEND);
    // Rows lie close together in an Image. With OpenGL's usual alignment of 4, a row of five Rgb
    // pixels would be taken for 16 bytes instead of 15.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
}

Gpu::~Gpu() = default; // the card's data is freed with the window

// ---- once a frame ----

void Gpu::load(std::span<const DrawList* const> lists, std::span<const uint32_t> indices) {
    glDeleteTextures(int(dead->textures.size()), dead->textures.data());
    glDeleteFramebuffers(int(dead->frames.size()), dead->frames.data());
    dead->textures.clear(), dead->frames.clear();

    static const Canvas::Corner SQUARE[] = {
        {{0, 0}, {0, 0}}, {{1, 0}, {1, 0}}, {{1, 1}, {1, 1}}, {{0, 1}, {0, 1}}};
    // The draw calls give no base corner, so the indices must count through the corners of all
    // lists in this order. The square comes last and shifts none of them.
    std::vector<std::span<const Canvas::Corner>> parts;
    for (auto list : lists) parts.push_back(list->allCorners());
    parts.push_back(SQUARE);
    size_t count = 0, at = 0;
    for (auto part : parts) count += part.size_bytes();
    glBufferData(GL_ARRAY_BUFFER, long(count), nullptr, GL_STREAM_DRAW);
    for (auto part : parts) {
        // Overwritten in each round, so the last part, SQUARE, decides: after lists with 100 and
        // 50 corners it is 150.
        square = int(at / sizeof(Canvas::Corner));
        glBufferSubData(GL_ARRAY_BUFFER, long(at), long(part.size_bytes()), part.data());
        at += part.size_bytes();
    }
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, long(indices.size_bytes()), indices.data(), GL_STREAM_DRAW);
}

Texture::Uploaded& Gpu::upload(const Texture& texture) {
    bool isView = isTarget(texture);
    auto& card = texture.uploaded;
    bool isInFile = texture.still;
    bool fits = card && card->size == texture.extent && (isInFile || card->format == texture.source.format());
    if (fits && texture.stale.empty()) return *card;
    const Image read = isInFile ? pixelsOf(texture) : Image();
    const Image& image = isInFile ? read : texture.source;

    unsigned form = image.format() == Image::Format::Rgb ? GL_RGB : GL_RGBA;
    unsigned kind = image.format() == Image::Format::Real ? GL_FLOAT : GL_UNSIGNED_BYTE;
    glActiveTexture(GL_TEXTURE0);
    if (!fits) {
        card = std::make_shared<Texture::Uploaded>();
        card->dead = dead;
        card->size = texture.extent;
        card->format = image.format();
        glGenTextures(1, &card->number);
        glBindTexture(GL_TEXTURE_2D, card->number);
        int inside = kind == GL_FLOAT ? GL_RGBA32F : form == GL_RGB && !isView ? GL_RGB8 : GL_RGBA8;
        glTexImage2D(GL_TEXTURE_2D, 0, inside, card->size.x, card->size.y, 0, form, kind,
                     isView ? nullptr : image.pixels());
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
    } else {
        glBindTexture(GL_TEXTURE_2D, card->number);
        Recti part = texture.stale;
        // Picks the changed part out of the full picture: for a part at (10, 20) in a picture 100
        // pixels wide, reading starts at pixel 20 * 100 + 10 = 2010 and moves on by 100 for each
        // row.
        glPixelStorei(GL_UNPACK_ROW_LENGTH, image.width());
        glPixelStorei(GL_UNPACK_SKIP_PIXELS, part.position.x);
        glPixelStorei(GL_UNPACK_SKIP_ROWS, part.position.y);
        glTexSubImage2D(GL_TEXTURE_2D, 0, part.position.x, part.position.y, part.size.x, part.size.y, form,
                        kind, image.pixels());
        // These settings hold for later uploads too, which would then be read from the wrong
        // place.
        for (auto setting : {GL_UNPACK_ROW_LENGTH, GL_UNPACK_SKIP_PIXELS, GL_UNPACK_SKIP_ROWS})
            glPixelStorei(setting, 0);
    }
    texture.stale = {};
    if (isView) {
        glGenFramebuffers(1, &card->frame);
        glBindFramebuffer(GL_FRAMEBUFFER, card->frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, card->number, 0);
        // The storage came without data, so its pixels are undefined until this clear, which a
        // scissor left on would restrict.
        glDisable(GL_SCISSOR_TEST);
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        if (target) glBindFramebuffer(GL_FRAMEBUFFER, target->uploaded->frame); // goes on with this view
    }
    return *card;
}

// ---- for each view ----

void Gpu::begin(const Texture& view, const Transform& toPixels, double time) {
    seconds = time;
    drawInto(view, view.size());
    worldToPixels = toPixels;
}

// Draws go to the first `part` columns and rows of the texture. The target is null during upload,
// which would otherwise go back to the former framebuffer.
void Gpu::drawInto(const Texture& texture, Vec2i part) {
    target = nullptr;
    glBindFramebuffer(GL_FRAMEBUFFER, upload(texture).frame);
    target = &texture;
    targetSize = part;
    glViewport(0, 0, part.x, part.y);
}

void Gpu::clear(const Colour& colour) {
    // glClear keeps to the scissor but not to the viewport, so the whole texture is cleared. The
    // colour is multiplied by its opacity: 0.5 at opacity 0.5 becomes 0.25.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, colour.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Gpu::bind(int unit, const Texture* texture, Filter filter, int repeats) {
    // A texture can't be read while it is drawn into, so white takes its place, as it does for a
    // missing or empty one.
    if (!texture || texture->size().x == 0 || texture == target) texture = white.get();
    // Views as large as the mine take much memory: it is only asked for once they are drawn.
    if (texture->shows && !texture->uploaded) texture = transparent.get();
    // Has to come before the unit is chosen, as upload may switch to unit 0.
    auto& card = upload(*texture);
    glActiveTexture(GL_TEXTURE0 + unsigned(unit));
    glBindTexture(GL_TEXTURE_2D, card.number);
    // Bit 0 of `repeats` means sideways, bit 1 up and down: Linear with 3 gives 1 + 3 * 2 = 7,
    // smooth and repeating both ways.
    glBindSampler(unsigned(unit), samplers[(filter == Filter::Linear) + repeats * 2]);
}

// Sets an input of the shader, with as many numbers as the shader declares.
static void setNumbers(const Shader::Input& input, const float* numbers, int count) {
    switch (input.kind) {
    case GL_FLOAT: return glUniform1fv(input.place, 1, numbers);
    case GL_FLOAT_VEC2: return glUniform2fv(input.place, 1, numbers);
    case GL_FLOAT_VEC3: return glUniform3fv(input.place, 1, numbers);
    case GL_FLOAT_VEC4: return glUniform4fv(input.place, std::min(count, input.count), numbers);
    default: // int and bool
        return glUniform1i(input.place, int(numbers[0]));
    }
}

void Gpu::useMaterial(const DrawList::Look& look) {
    for (auto& input : look.shader->inputs) {
        // A program keeps its inputs from the last use, so those that the material leaves out are
        // set to their usual numbers, or to white for textures.
        const Material::Input* given = look.material ? look.material->find(input.name) : nullptr;
        if (input.unit >= 0) {
            auto texture = given ? std::get_if<Shared<Texture>>(given) : nullptr;
            auto view = given ? std::get_if<Weak<View>>(given) : nullptr;
            bind(input.unit,
                 texture         ? texture->get()
                 : view && *view ? (*view)->texture().get()
                                 : nullptr,
                 Filter::Linear, 3);
        } else if (!given)
            setNumbers(input, input.usual, 1);
        else if (auto real = std::get_if<double>(given)) {
            float number = float(*real);
            const float numbers[] = {number, number, number, number};
            setNumbers(input, numbers, 1);
        } else if (auto point = std::get_if<Vec2>(given)) {
            const float numbers[] = {point->x, point->y, 0, 0};
            setNumbers(input, numbers, 1);
        } else if (auto colour = std::get_if<Colour>(given))
            setNumbers(input, &colour->r, 1);
        else if (auto list = std::get_if<std::vector<Colour>>(given); list && !list->empty())
            setNumbers(input, &list->front().r, int(list->size()));
    }
}

static void blendBy(Material::Blend blend) { // colours are already multiplied by their opacity
    using enum Material::Blend;
    // The result is new * above + old * below. For a new colour of 0.8 at opacity 0.5, thus 0.4,
    // over an old 0.5: Mix gives 0.4 + 0.25 = 0.65, Add 0.9, Multiply 0.2 + 0.25 = 0.45, Dodge 0.2
    // + 0.5 = 0.7.
    unsigned below = blend == Add || blend == Dodge ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA;
    unsigned above = blend == Multiply || blend == Dodge ? GL_DST_COLOR : GL_ONE;
    bool light = blend != Mix; // changes only the colours of the picture below, not its opacity
    glBlendFuncSeparate(above, below, light ? GL_ZERO : GL_ONE, light ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
}

void Gpu::copyBehind() {
    Vec2i size = target->size();
    glActiveTexture(GL_TEXTURE1);
    if (!behind) glGenTextures(1, &behind);
    glBindTexture(GL_TEXTURE_2D, behind);
    glBindSampler(1, samplers[1]);
    if (std::exchange(behindSize, size) != size)
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size.x, size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    // Reads from the bound framebuffer, which is the target's, as a shader can't read the target
    // itself while drawing there.
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, size.x, size.y);
}

void Gpu::draw(const DrawList& list, std::span<const DrawList::Batch> batches, const Transform& toPixels) {
    auto isCoarse = [](const DrawList::Batch& batch) { return batch.look->shader->isCoarse; };
    for (auto batch = batches.begin(); batch != batches.end();) {
        // Neighbouring coarse batches share one picture, which keeps the order: of fine, coarse,
        // coarse, fine, the middle two are enlarged together.
        auto next = std::find_if_not(batch, batches.end(), isCoarse);
        if (next != batch && drawCoarse(list, {batch, next}, toPixels))
            batch = next;
        else
            draw(list, *batch++, toPixels);
    }
}

// Draws into a picture that has one pixel for each pixel of the world, and shows that enlarged: the shaders
// of rock are expensive. Does nothing and returns false if the view itself has fewer pixels.
bool Gpu::drawCoarse(const DrawList& list, std::span<const DrawList::Batch> batches,
                     const Transform& toPixels) {
    const Texture& view = *target;
    constexpr double PATTERN_SIZE = 4; // patterns in shaders repeat after this many pixels of the world
    Transform toWorld = worldToPixels.inverse();
    Rect shown = toWorld.toOuter(Rect({}, Vec2(view.size())));
    // Starting at a multiple of 4 keeps patterns in place as the camera moves: a view from x =
    // -5.5 to 314.5 gives a corner at -8 and a width of 323.
    Vec2 corner = (shown.position / PATTERN_SIZE).floor() * PATTERN_SIZE;
    Vec2 size = (shown.end() - corner).ceil();
    if (double(size.x) * size.y >= double(view.size().x) * view.size().y) return false;

    // Only grows, so smaller views can use the same texture; a larger extent makes upload replace
    // it.
    coarse->extent = coarse->extent.max(Vec2i(size));
    drawInto(*coarse, Vec2i(size));
    clear(Colour::CLEAR);
    // Read from the right: from the list to the view's pixels, back to the world, then to pixels
    // counted from the corner.
    for (auto& batch : batches) draw(list, batch, Transform(-corner) * toWorld * toPixels);
    drawInto(view, view.size());
    // The square shows the whole texture, not just the part in use, so that one of its pixels
    // covers one of the world's. The rest was cleared.
    Vec2 all(coarse->extent);
    use({coarse, {}, &shaders.get("plain"), Filter::Nearest, 0, 0},
        worldToPixels * Transform({all.x, 0}, {0, all.y}, corner));
    glDisable(GL_SCISSOR_TEST);
    glDrawArrays(GL_TRIANGLE_FAN, square, 4);
    ++calls;
    return true;
}

void Gpu::draw(const DrawList& list, const DrawList::Batch& batch, const Transform& toPixels) {
    const DrawList::Look& look = *batch.look;
    if (!look.shader->number) return;
    // Comes before the batch is drawn, so the copy holds the picture below it.
    if (look.shader->readsBehind) copyBehind();
    use(look, toPixels);
    if (look.clip) {
        Rect area = toPixels.toOuter(list.clipArea(look.clip));
        // An area from 10.4 to 20.6 becomes 10 to 21. Row 0 is the upper one here too, so nothing
        // is flipped; OpenGL rejects negative sizes.
        Vec2i from(area.position.round()), to(area.end().round());
        glScissor(from.x, from.y, std::max(0, to.x - from.x), std::max(0, to.y - from.y));
        glEnable(GL_SCISSOR_TEST);
    } else
        glDisable(GL_SCISSOR_TEST);
    glDrawElements(GL_TRIANGLES, int(batch.count), GL_UNSIGNED_INT,
                   reinterpret_cast<void*>(size_t(batch.first) * sizeof(uint32_t)));
    ++calls;
}

void Gpu::use(const DrawList::Look& look, const Transform& toPixels) {
    const Shader& shader = *look.shader;
    glUseProgram(shader.number);
    Vec2 step = Vec2(2, 2) / Vec2(targetSize); // the first row is the upper one, as in picture files
    // Moves pictures by a tiny distance: if the edge of a painted pixel met the middle of a screen pixel,
    // rounding would give ragged edges.
    double hair = look.filter == Filter::Nearest ? 1.0 / 64 : 0;
    Vec2 corner = step * hair - Vec2::ONE;
    // Maps pixels to OpenGL's range from -1 to 1: in a target 200 wide, step.x is 0.01 and x = 50
    // comes to -0.5, apart from the hair.
    Transform toScreen = Transform({step.x, 0}, {0, step.y}, corner) * toPixels;
    glUniformMatrix3x2fv(shader.toScreen, 1, false, toScreen.floats());
    glUniform1i(shader.isView, look.texture && isTarget(*look.texture));
    glUniform1f(shader.seconds, float(seconds));
    useMaterial(look);
    // Follows the material, as sending one of its textures would replace what is bound to unit 0.
    bind(0, look.texture.get(), look.filter, look.repeats);
    blendBy(look.material ? look.material->blend : Material::Blend::Mix);
}

// ---- the finished picture ----

Image Gpu::read(const Texture& view) {
    if (!view.uploaded || !view.uploaded->frame) return {};
    Image image(view.uploaded->size.x, view.uploaded->size.y);
    glBindFramebuffer(GL_FRAMEBUFFER, view.uploaded->frame);
    glReadPixels(0, 0, image.width(), image.height(), GL_RGBA, GL_UNSIGNED_BYTE, image.pixels());
    auto bytes = static_cast<uint8_t*>(image.pixels());
    // Divides colours by their opacity again, rounded: 100 at opacity 128 gives (25500 + 64) / 128
    // = 199. Add and Dodge can raise a colour above its opacity, hence the limit of 255.
    for (size_t i = 0; i < size_t(image.width()) * size_t(image.height()) * 4; i += 4)
        if (int opacity = bytes[i + 3]; opacity > 0 && opacity < 255)
            for (size_t c = i; c < i + 3; ++c)
                bytes[c] = uint8_t(std::min(255, (bytes[c] * 255 + opacity / 2) / opacity));
    return image;
}

void Gpu::show(const Texture& view, Vec2i windowSize) {
    target = nullptr;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, upload(view).frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
    // Swaps top and bottom, as the window counts its rows from below.
    glBlitFramebuffer(0, 0, view.size().x, view.size().y, 0, windowSize.y, windowSize.x, 0,
                      GL_COLOR_BUFFER_BIT, view.size() == windowSize ? GL_NEAREST : GL_LINEAR);
}
