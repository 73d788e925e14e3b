#include "engine/font.h"

#include <SDL_ttf.h>

#include <boost/json/object.hpp>

#include "core/json.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/resources.h"

namespace engine {
namespace {

constexpr int measured = 1000;             // widths are measured once at this size and scaled; they are whole numbers
constexpr std::size_t sizesKept = 100;     // a window that is pulled larger asks for ever new ones
constexpr std::size_t picturesKept = 300;  // twice: a clock that runs for days makes many texts

// Where Debian's font packages put the Noto fonts, and the game's own folder before them.
std::string find(const std::string& file) {
    for (const std::string& folder : {Paths::content() + "/fonts", std::string("/usr/share/fonts/truetype/noto"),
                                      std::string("/usr/share/fonts/opentype/noto")})
        if (const std::string path = Paths::inside(folder, file); Files::exists(path)) return path;
    throw ArgumentError("The font file " + file + " is not installed");
}

}  // namespace

Ref<Font> Font::parse(std::string name, std::string_view json) {
    auto font = std::make_shared<Font>();
    font->name_ = std::move(name);
    const auto file = parseJson(json);
    for (const auto& entry : file.at("faces").as_array()) {
        const auto& face = entry.as_object();
        const auto text = [&](const char* key) {
            const auto* value = face.if_contains(key);
            return value ? std::string(std::string_view(value->as_string())) : std::string();
        };
        const auto* index = face.if_contains("index");
        guarded(font.get(), [&] {  // the others still show most languages
            font->faces_.push_back(
                {find(text("file")), index ? static_cast<int>(index->as_int64()) : 0, text("script")});
        });
    }
    if (font->faces_.empty()) throw FormatError("a font needs at least one file");
    if (const auto* material = file.as_object().if_contains("material"))
        font->material_ = Resources::load<Material>(std::string_view(material->as_string()));
    return font;
}

Font::~Font() { close(); }

void Font::close() const {
    if (TTF_WasInit())
        for (const auto& [key, font] : open_) TTF_CloseFont(font);
    open_.clear();
}

TTF_Font* Font::open(int face, int pixels, int outline) const {
    const std::tuple key{face, pixels, outline};
    if (const auto known = open_.find(key); known != open_.end()) return known->second;
    if (open_.size() >= sizesKept) close();
    if (!TTF_WasInit()) TTF_Init();
    Face& from = faces_[static_cast<std::size_t>(face)];
    if (from.bytes.empty()) from.bytes = Files::map(from.file);
    SDL_RWops* bytes = SDL_RWFromConstMem(from.bytes.view().data(), static_cast<int>(from.bytes.size()));
    TTF_Font* font = TTF_OpenFontIndexRW(bytes, 1, pixels, from.index);
    if (!font) throw Error("The font " + from.file + " cannot be opened: " + TTF_GetError());
    open_.emplace(key, font);
    TTF_SetFontHinting(font, TTF_HINTING_LIGHT_SUBPIXEL);  // letters keep their distances at small sizes
    TTF_SetFontOutline(font, outline);
    // What arrives is in its visual order already.
    TTF_SetFontDirection(font, TTF_DIRECTION_LTR);
    if (!from.script.empty()) TTF_SetFontScriptName(font, from.script.c_str());
    return font;
}

std::vector<Font::Run> Font::runs(std::string_view text) const {
    std::vector<Run> runs;
    const std::u16string units = toUnits(text);
    for (std::size_t i = 0; i < units.size();) {
        const bool pair = units[i] >= 0xD800 && units[i] < 0xDC00 && i + 1 < units.size();
        const char32_t character = pair ? 0x10000 + ((units[i] - 0xD800u) << 10) + (units[i + 1] - 0xDC00u) : units[i];
        const std::size_t length = pair ? 2 : 1;
        const auto [known, isNew] = faceOf_.try_emplace(character, 0);
        if (isNew)
            for (std::size_t face = 0; face < faces_.size(); ++face)
                if (TTF_GlyphIsProvided32(open(static_cast<int>(face), measured, 0), character)) {
                    known->second = static_cast<int>(face);
                    break;
                }
        // Spaces and marks stay with what stands before them.
        const bool neutral = character == ' ' || (character >= 0x300 && character < 0x370);
        const int face = neutral && !runs.empty() ? runs.back().face : known->second;
        if (runs.empty() || runs.back().face != face) runs.push_back({{}, face});
        runs.back().text += fromUnits(std::u16string_view(units).substr(i, length));
        i += length;
    }
    return runs;
}

float Font::width(const Run& run, float size) const {
    int width = 0, height = 0;
    TTF_SizeUTF8(open(run.face, measured, 0), run.text.c_str(), &width, &height);
    return static_cast<float>(width) * size / measured;
}

float Font::ascent(float size) const {
    return static_cast<float>(TTF_FontAscent(open(0, measured, 0))) * size / measured;
}
float Font::descent(float size) const {
    return -static_cast<float>(TTF_FontDescent(open(0, measured, 0))) * size / measured;
}

const Font::Picture& Font::picture(const Run& run, int pixels, int outline) const {
    if (pictures_.size() > picturesKept) formerPictures_ = std::exchange(pictures_, {});
    const auto [at, isNew] = pictures_.try_emplace({run.face, pixels, outline, run.text});
    Picture& picture = at->second;
    if (!isNew) return picture;
    if (auto former = formerPictures_.extract(at->first)) return picture = std::move(former.mapped());
    TTF_Font* font = open(run.face, pixels, outline);
    SDL_Surface* drawn = TTF_RenderUTF8_Blended(font, run.text.c_str(), {255, 255, 255, 255});
    if (!drawn) return picture;  // nothing but spaces
    picture.texture = std::make_shared<Texture>(drawn);
    // The ascent that SDL_ttf tells counts the outline twice.
    picture.origin = {static_cast<float>(outline), static_cast<float>(TTF_FontAscent(font) - outline)};
    return picture;
}

}  // namespace engine
