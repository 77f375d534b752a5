#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/resources/Resources.h"

namespace Engine
{

/// Several typefaces in the order in which a character is looked up in them; a list in assets/fonts of those that the system has.
class Font final : public Asset
{
public:
    static constexpr std::string_view Endings[] = {".font"};
    static Ref<Font> Read(std::string list, const std::string& path);
    static Ref<Font> Named(std::string_view name);
    static Ref<Font> Default() { return Named("Default"); }
    std::string Name() const { return std::filesystem::path(Path()).filename().string(); }
    Font();
    ~Font() override;

    /// A character's form, in units of the font's size, from its origin on the base line.
    struct Form
    {
        Surface surface;
        Rect part; // of the page
        Rect place; // empty for a blank
    };
    struct Placed
    {
        const Form* form;
        size_t start; // of its first byte in the text
        Vector2 offset;
        float advance;
    };

    /// Puts a piece of one line into forms, joined and spaced as the typeface wants it. Characters that no typeface has show as its box.
    void Shape(std::string_view text, std::vector<Placed>& placed) const;

    /// Lets go of the typefaces after the first that are not of these families, unless a text has used them already.
    void KeepOnlyFallbacks(std::initializer_list<std::string_view> families);

    float Ascent() const;
    float LineHeight() const;

private:
    struct Face;
    const Form& FormOf(Face& face, unsigned glyph) const;

    std::vector<std::unique_ptr<Face>> faces;
};

/// The next character of a UTF-8 text; damaged bytes read as U+FFFD.
char32_t NextCharacter(std::string_view text, size_t& at);

}
