/*
 * Turns text into placed glyphs. Read fills a font with typefaces in order of preference; Shape
 * decodes the text, cuts it into runs of one typeface and one direction, and has HarfBuzz place
 * the glyphs of each run. FormOf draws a glyph when it is first needed, as a distance field or as
 * a picture, and keeps it with its typeface. Results hold pointers to these forms, so a typeface
 * with forms has to stay. Typefaces borrowed from the system are shared by all fonts.
 */
#include "engine/text/Font.h"

#include "engine/core/Guard.h"
#include "engine/core/Log.h"
#include "engine/drawing/Glyphs.h"
#include "engine/text/ReadingOrder.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include <hb-ft.h>

namespace Engine
{

namespace
{

constexpr int pixels = 48; // the size at which distance fields are made
constexpr int spread = 8; // how far they reach beyond the outline: the widest outline

FT_Library Library()
{
    static const FT_Library library = []
    {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        const FT_Int width = spread;
        // The bsdf module makes fields from bitmaps, which is the way FormOf takes. The spread is
        // set before any glyph is drawn, so that all fields reach equally far.
        FT_Property_Set(made, "bsdf", "spread", &width);
        return made;
    }();
    return library;
}

/// The typefaces that are installed.
class SystemFonts
{
public:
    /// By a pattern such as "Quicksand:bold"; null when there is none of this family. A pattern without a family finds the system's own.
    FT_Face Open(const std::string& name) const
    {
        const Pattern wanted(FcNameParse(Bytes(name)), FcPatternDestroy);
        if (!config || !wanted) return nullptr;
        // Fontconfig answers with the nearest font it has, even of another family, so the family
        // is compared afterwards. Of "Quicksand:bold" the part before the colon counts.
        const Pattern found = Match(*wanted);
        return found && IsOfFamily(*found, name.substr(0, name.find(':'))) ? Open(*found) : nullptr;
    }

    /// Any that has this character; null when none has.
    FT_Face OpenFor(char32_t character) const
    {
        const Pattern wanted(FcNameParse(Bytes(":bold")), FcPatternDestroy);
        const std::unique_ptr<FcCharSet, void (*)(FcCharSet*)> characters(FcCharSetCreate(), FcCharSetDestroy);
        if (!config || !wanted || !characters) return nullptr;
        FcCharSetAddChar(characters.get(), character);
        FcPatternAddCharSet(wanted.get(), FC_CHARSET, characters.get());
        // The best match may still lack the character, so its character set is asked.
        const Pattern found = Match(*wanted);
        FcCharSet* has = nullptr;
        const bool isThere =
            found && FcPatternGetCharSet(found.get(), FC_CHARSET, 0, &has) == FcResultMatch && FcCharSetHasChar(has, character);
        return isThere ? Open(*found) : nullptr;
    }

private:
    using Pattern = std::unique_ptr<FcPattern, void (*)(FcPattern*)>;

    Pattern Match(FcPattern& wanted) const
    {
        // FcFontMatch expects a pattern that has been through both substitutions; they change it
        // in place.
        FcConfigSubstitute(config.get(), &wanted, FcMatchPattern);
        FcDefaultSubstitute(&wanted);
        FcResult result{};
        return {FcFontMatch(config.get(), &wanted, &result), FcPatternDestroy};
    }
    static FT_Face Open(FcPattern& font)
    {
        FcChar8* file = nullptr;
        if (FcPatternGetString(&font, FC_FILE, 0, &file) != FcResultMatch) return nullptr;
        // One file can hold several typefaces; the index picks one, and stays 0 when the pattern
        // names none.
        int index = 0;
        FcPatternGetInteger(&font, FC_INDEX, 0, &index);
        FT_Face face = nullptr;
        return FT_New_Face(Library(), reinterpret_cast<const char*>(file), index, &face) == 0 ? face : nullptr;
    }

    static const FcChar8* Bytes(const std::string& text) { return reinterpret_cast<const FcChar8*>(text.c_str()); }
    static bool IsOfFamily(const FcPattern& font, const std::string& family)
    {
        // A font can carry several family names, for instance in different languages, and any of
        // them will do.
        FcChar8* name = nullptr;
        for (int i = 0; FcPatternGetString(&font, FC_FAMILY, i, &name) == FcResultMatch; ++i)
            if (family.empty() || FcStrCmpIgnoreCase(name, Bytes(family)) == 0) return true;
        return false;
    }

    // Needed only for searching: an opened typeface lives on without it, as those of Font::Read
    // do.
    const std::unique_ptr<FcConfig, void (*)(FcConfig*)> config{FcInitLoadConfigAndFonts(), FcConfigDestroy};
};

}

struct Font::Face
{
    Face(FT_Face face) : face(face), shaper(hb_ft_font_create_referenced(face)), buffer(hb_buffer_create())
    {
        // A painted typeface has its pictures in fixed sizes, so the first of them is taken;
        // outlines are set to the common size. HarfBuzz is told afterwards, because it takes its
        // scale from the size that is set.
        if (IsPainted()) FT_Select_Size(face, 0), hb_ft_font_set_load_flags(shaper, FT_LOAD_COLOR);
        else FT_Set_Pixel_Sizes(face, 0, pixels);
        hb_ft_font_changed(shaper);
    }
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;
    ~Face()
    {
        hb_buffer_destroy(buffer);
        hb_font_destroy(shaper);
        FT_Done_Face(face);
    }

    bool IsPainted() const { return FT_HAS_COLOR(face) && FT_HAS_FIXED_SIZES(face); }
    // HarfBuzz measures in 64ths of a pixel here. At 48 pixels an advance of 1536 is 24 pixels,
    // thus 0.5 of the font's size.
    float Unit() const { return 1.f / 64 / float(face->size->metrics.y_ppem); } // of what it measures, in the font's size
    bool Has(char32_t character) const { return character >= first && character <= last && FT_Get_Char_Index(face, character) != 0; }

    FT_Face face;
    char32_t first = 0, last = 0x10FFFF; // what it is asked for
    hb_font_t* shaper;
    hb_buffer_t* buffer;
    // By glyph number. References into an unordered_map survive its growth, which Shape relies on
    // when it hands out pointers to forms.
    std::unordered_map<unsigned, Form> forms;
    std::vector<Ref<Texture>> pictures; // of painted forms
};

Font::Font() = default;
Font::~Font() = default;

Ref<Font> Font::Read(std::string list, const std::string& path)
{
    const SystemFonts installed;
    Ref<Font> font = New<Font>();
    for (std::string_view rest = list; !rest.empty();)
    {
        const std::string_view line = rest.substr(0, rest.find('\n'));
        rest.remove_prefix(std::min(line.size() + 1, rest.size()));
        if (line.empty() || line.starts_with('#')) continue;
        std::string name(line);
        unsigned first = 0, last = 0x10FFFF;
        // A range is cut off only if both hexadecimal numbers are there: "Quicksand:bold 41-5A"
        // becomes "Quicksand:bold" for 0x41 to 0x5A, while in "Some Sans" the blank belongs to the
        // name.
        if (const size_t blank = name.rfind(' '); blank != name.npos)
            if (unsigned from = 0, to = 0; std::sscanf(name.c_str() + blank, "%x-%x", &from, &to) == 2)
            {
                first = from, last = to;
                name.resize(blank);
            }
        if (const FT_Face face = installed.Open(name))
        {
            font->faces.push_back(std::make_unique<Face>(face));
            font->faces.back()->first = first;
            font->faces.back()->last = last;
        }
        else Log::Warning(fmt::format("{}: there is no font {}", path, name));
    }
    // From here on a font has at least one typeface. Ascent, LineHeight, Shape and
    // KeepOnlyFallbacks use the first without asking.
    if (font->faces.empty())
    {
        const FT_Face any = installed.Open(":bold");
        if (!any) throw std::runtime_error("the system has no fonts");
        font->faces.push_back(std::make_unique<Face>(any));
    }
    return font;
}

/// Any of the system's typefaces stands in for a font that is missing: a screen without words cannot be used.
Ref<Font> Font::Named(std::string_view name)
{
    const std::string path = fmt::format("fonts/{}", name);
    if (Ref<Font> font = Resources::Load<Font>(path)) return font;
    [[clang::no_destroy]] static std::map<std::string, Ref<Font>> standIns;
    // The entry is made before the reading, so each missing font is warned about and tried once,
    // even if nothing comes of it.
    const auto [entry, isNew] = standIns.try_emplace(path);
    if (isNew)
    {
        Log::Warning(fmt::format("there is no font {}", name));
        entry->second = Guard([&] { return Read("", path); });
    }
    return entry->second;
}

void Font::KeepOnlyFallbacks(std::initializer_list<std::string_view> families)
{
    // A typeface that has made forms is not spare, since shaped text may point to them. The first
    // stays in any case, as the search begins behind it.
    const auto isSpare = [&](const std::unique_ptr<Face>& face)
    { return face->forms.empty() && std::ranges::count(families, face->face->family_name) == 0; };
    faces.erase(std::remove_if(faces.begin() + 1, faces.end(), isSpare), faces.end());
}

// In parts of the font's size, by the first typeface: an ascender of 2880 is 45 pixels, and 45 /
// 48 is 0.9375.
float Font::Ascent() const { return float(faces.front()->face->size->metrics.ascender) / 64 / pixels; }
float Font::LineHeight() const { return float(faces.front()->face->size->metrics.height) / 64 / pixels; }

/// They come in the order in which they are read. What none of its typefaces has, a player may still have written: that is borrowed from
/// any other that is installed.
void Font::Shape(std::string_view text, std::vector<Placed>& placed) const
{
    // Held by pointer, so that a Face& stays valid when a later character adds another typeface.
    [[clang::no_destroy]] static std::vector<std::unique_ptr<Face>> borrowed;
    static std::set<char32_t> unknown; // to all of them
    // The font's own typefaces come first, in the order of its list; where a picture is asked for,
    // only painted ones among them count. Then come the borrowed ones, and last a search of the
    // system. That search loads the whole font configuration, so hits and misses are both
    // remembered. What nobody has goes to the first typeface, which shows its sign for a missing
    // glyph.
    const auto faceFor = [&](char32_t character, bool isPicture) -> Face&
    {
        for (const auto& face : faces)
            if (face->Has(character) && (!isPicture || face->IsPainted())) return *face;
        for (const auto& face : borrowed)
            if (face->Has(character)) return *face;
        if (unknown.contains(character)) return *faces.front();
        if (const FT_Face found = SystemFonts().OpenFor(character)) return *borrowed.emplace_back(std::make_unique<Face>(found));
        unknown.insert(character);
        return *faces.front();
    };

    constexpr char32_t joiner = 0x200D, asPicture = 0xFE0F;
    std::u32string characters;
    std::vector<size_t> places; // in the text
    for (size_t at = 0; at < text.size();)
    {
        places.push_back(at);
        characters += NextCharacter(text, at);
    }
    // One entry more than there are characters, so that places[next] is also the end of the last
    // run.
    places.push_back(text.size());
    const auto faceAt = [&](size_t i) -> Face&
    { return faceFor(characters[i], i + 1 < characters.size() && characters[i + 1] == asPicture); };
    const std::vector<uint8_t> levels = ReadingLevels(characters);
    // When a run ends, next stands on the first character behind it: first moves there and next
    // goes one further, so a run has at least one character.
    for (size_t first = 0, next = 1; first < characters.size(); first = next++)
    {
        // a run of one typeface that goes one way; marks and blanks stay with what they follow, though an emoji's blank is far too wide
        Face& face = faceAt(first);
        const auto belongs = [&](size_t i)
        {
            const char32_t one = characters[i];
            // The mask takes in the variation selectors 0xFE00 to 0xFE0F. Cutting a run at one of
            // them, or at a joiner, would tear apart a sequence that is to become one glyph.
            const bool isMark = one == joiner || (one & ~0xFu) == 0xFE00 || (one == ' ' && !face.IsPainted());
            return levels[i] == levels[first] && (isMark || &faceAt(i) == &face);
        };
        while (next < characters.size() && belongs(next)) ++next;

        const size_t begin = places[first], end = places[next];
        const bool isFromTheRight = levels[first] % 2 == 1;
        hb_buffer_reset(face.buffer);
        // HarfBuzz gets the whole text and the part to shape, so that letters at the edge of a run
        // still join with their neighbours, and clusters count bytes from the start of the text.
        hb_buffer_add_utf8(face.buffer, text.data(), int(text.size()), unsigned(begin), int(end - begin));
        // Set before the guess, which fills in only what is still open. At level 0 the direction
        // is left to the guess.
        if (levels[first] > 0) hb_buffer_set_direction(face.buffer, isFromTheRight ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        hb_buffer_guess_segment_properties(face.buffer);
        hb_shape(face.shaper, face.buffer, nullptr, 0);
        // HarfBuzz gives such a run from left to right as seen; reversing it restores the order of
        // reading.
        if (isFromTheRight) hb_buffer_reverse(face.buffer);
        unsigned count = 0;
        const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(face.buffer, &count);
        const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(face.buffer, nullptr);
        const float unit = face.Unit();
        for (unsigned i = 0; i < count; ++i)
            placed.push_back({&FormOf(face, glyphs[i].codepoint),
                              glyphs[i].cluster,
                              {float(positions[i].x_offset) * unit, float(positions[i].y_offset) * unit},
                              float(positions[i].x_advance) * unit});
    }
}

static Picture PaintingOf(const FT_Bitmap& bitmap)
{
    Picture picture{int(bitmap.width), int(bitmap.rows), {}};
    // FreeType's top row comes first and the picture's bottom row does: with 3 rows they are taken
    // as 2, 1, 0. The bytes lie as blue, green, red, alpha and are put in order on the way.
    for (int y = picture.height; y-- > 0;)
        for (int x = 0; x < picture.width; ++x)
        {
            const uint8_t* const texel = bitmap.buffer + ptrdiff_t(y) * bitmap.pitch + ptrdiff_t(x) * 4;
            picture.pixels.push_back(WithAlphaTakenOut({texel[2], texel[1], texel[0], texel[3]}));
        }
    return picture;
}

const Font::Form& Font::FormOf(Face& face, unsigned glyph) const
{
    // The entry is made before the glyph is loaded, so one that cannot be drawn stays as an empty
    // form and is not tried again. A blank ends so too; its width comes from HarfBuzz.
    const auto [found, isNew] = face.forms.try_emplace(glyph);
    Form& form = found->second;
    if (!isNew || FT_Load_Glyph(face.face, glyph, face.IsPainted() ? FT_LOAD_COLOR : FT_LOAD_NO_HINTING) != 0) return form;
    const FT_GlyphSlot slot = face.face->glyph;
    // Reads the slot when it is called, so it has to come after the drawing, which sets the bitmap
    // and its offsets. The rectangle counts from the baseline upwards: at 48 pixels, a top of 40
    // with 52 rows puts the lower edge at -12 / 48 = -0.25.
    const auto placeOf = [&](const FT_Bitmap& bitmap)
    {
        const float unit = 64 * face.Unit();
        return Rect{float(slot->bitmap_left) * unit, float(slot->bitmap_top - int(bitmap.rows)) * unit, float(bitmap.width) * unit,
                    float(bitmap.rows) * unit};
    };
    if (face.IsPainted())
    {
        if (slot->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || slot->bitmap.width == 0) return form;
        // The typeface keeps the texture alive, as the form gets a mere pointer to it.
        face.pictures.push_back(Texture::Create(PaintingOf(slot->bitmap), true));
        return form = {{Surface::Own, 0, face.pictures.back().Get()}, {0, 0, 1, 1}, placeOf(slot->bitmap)};
    }
    if (slot->format != FT_GLYPH_FORMAT_OUTLINE || slot->outline.n_points == 0) return form;
    // The field is made from the drawn letter. Made from its outline, strokes that lie over each other get seams; and FreeType's remedy,
    // "overlaps", loses whatever lies inside a hole, and in 2.12 writes to freed memory.
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0 || FT_Render_Glyph(slot, FT_RENDER_MODE_SDF) != 0) return form;
    const FT_Bitmap& bitmap = slot->bitmap;
    const auto place = GlyphPages::Add(int(bitmap.width), int(bitmap.rows), bitmap.buffer, bitmap.pitch);
    if (!place) return form;
    return form = {place->surface, place->part, placeOf(bitmap)};
}

// Decodes one UTF-8 character and moves at behind it, by at least one byte, so a loop over any
// text ends. E2 82 AC gives 2, then 2 * 64 + 2 = 130, then 130 * 64 + 44 = 8364, which is 0x20AC.
char32_t NextCharacter(std::string_view text, size_t& at)
{
    // Beyond the end it yields 0, which continues nothing, so a character that was cut off becomes
    // 0xFFFD.
    const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0u; };
    const unsigned first = byte(at++);
    if (first < 0x80) return first;
    // Bytes from 0x80 to 0xC1 cannot begin a character and get 0; those from 0xF5 on are turned
    // away two lines below.
    const int more = first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
    char32_t character = first & (0x3Fu >> more);
    if (more == 0 || first >= 0xF5) return 0xFFFD;
    for (int i = 0; i < more; ++i)
    {
        // The byte that does not fit is not consumed, so the next call begins with it and no good
        // character behind a broken one is lost.
        if ((byte(at) & 0xC0) != 0x80) return 0xFFFD;
        character = character << 6 | (byte(at++) & 0x3F);
    }
    return character;
}

}
