#pragma once

#include "engine/drawing/Renderer.h"
#include "engine/text/Font.h"
#include "engine/text/TaggedText.h"

#include <functional>

namespace Engine
{

NAMED_ENUM(TextAlign, Left, Center, Right)
NAMED_ENUM(TextVertical, Top, Middle, Bottom)

/// A character as it is drawn. Code may move its corners, recolour or hide it.
struct TextCharacter
{
    char32_t character = 0;
    size_t index = 0; // of its first byte in the text without tags
    int line = 0;
    Vector3 corners[4]; // lower left, lower right, upper right, upper left, in the node
    Vector3 origin; // on the base line
    float advance = 0, size = 0;
    Surface surface;
    Rect part; // of the surface
    Ref<Sprite> sprite; // of one that is no letter
    TaggedText::Look look;
    Color color;
    bool isVisible = false; // blanks are not
};

/// Text in its node's rectangle. `key` is looked up in the string tables, `text` shows as it is.
///
/// Its `style` (Styles.h) says how it looks. With a `fewestSize` it shrinks down to that size to fit.
///
/// Tags: <br> and <sprite=Coin>; and, each up to its </…>, <color=#ff8000> or <color=ink>, <size=40> or <size=80%>, <b>, <indent=30px>,
/// <link=terms> (TextLinks.h), and <style=Amount> or <material=Amount> for that style's colour, outline and size. What is no tag shows
/// as written.
class Text : public Renderer
{
    DESCRIBE(Text, Renderer, text, key, style, font, size, align, vertical, wraps, fewestSize, lineSpacing, letterSpacing, outline,
             outlineColor, shadow, shadowColor, mostLines, weight)

public:
    Text();

    const std::string& GetText() const { return text; }
    void SetText(std::string value);
    void SetKey(std::string value); // a localised text, again when the language changes
    const std::string& Key() const { return key; }
    /// Sets what the style names, and takes off an outline or shadow that it does not name. False, and said, when there is no such style.
    bool SetStyle(std::string_view name);
    const std::string& Style() const { return style; }
    Ptr<Font> GetFont() const { return font; }
    void SetFont(Ref<Font> value)
    {
        font = std::move(value);
        Change();
    }
    float FontSize() const { return size; }
    void SetFontSize(float value)
    {
        size = value;
        Change();
    }
    void SetAlign(TextAlign horizontal, TextVertical upright)
    {
        align = horizontal;
        vertical = upright;
        Change();
    }
    void SetFewestSize(float value)
    {
        fewestSize = value;
        Change();
    } // shrinks down to it to fit; 0 keeps its size
    float Outline() const { return outline; }
    Color OutlineColor() const { return outlineColor; }
    Color ShadowColor() const { return shadowColor; }
    void SetOutline(float width, Color color)
    {
        outline = width;
        outlineColor = color;
    }
    Vector2 Shadow() const { return shadow; }
    void SetShadow(Vector2 offset) { shadow = offset; }
    void SetShadow(Vector2 offset, Color color)
    {
        shadow = offset;
        shadowColor = color;
    }

    /// How large the text is when it may be this wide; 0 for one line a paragraph.
    Vector2 PreferredSize(float width = 0) const;
    int LineCount() const
    {
        Arrange();
        return int(lines.size());
    }
    float ShownSize() const
    {
        Arrange();
        return shownSize;
    }

    /// Whether it reaches out of its rectangle, or breaks inside a word, even at its fewest size. A side of length 0 sets no bound.
    bool Overflows() const
    {
        Arrange();
        return overflows;
    }
    /// What the link at this point of the node is called.
    std::optional<std::string> LinkAt(Vector2 local) const;

    /// The characters as laid out, changeable until the text changes.
    std::vector<TextCharacter>& Characters()
    {
        Arrange();
        return characters;
    }
    /// Called with the characters after each new layout, to bend them.
    void SetBend(std::function<void(std::vector<TextCharacter>&)> value)
    {
        bend = std::move(value);
        Change();
    }

    void Draw(Painter& painter) override;

    /// Looks keys up; the string tables install themselves here.
    static inline std::function<std::string(const std::string& key)> Localize = [](const std::string& key) { return key; };
    static void LanguageChanged();

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnResized() override { Change(); }

private:
    struct Line
    {
        size_t first, end;
        float width, height, ascent;
        bool endsInWord;
    };

    void Change() { isArranged = false; }
    void Arrange() const;
    Vector2 Arrange(const TaggedText& tagged, float fontSize, float width) const; // the size that it takes
    void Shape(const TaggedText& tagged, float fontSize) const;
    void BreakLines(float width) const;
    void AddLine(size_t first, size_t end, bool endsInWord) const;
    void EndWithDots(float width) const;
    bool Fits(Vector2 taken, float spareHeight) const;
    void Place() const;
    void Paint() const;

    std::string text, key, style;
    Ref<Font> font;
    float size = 32;
    TextAlign align = TextAlign::Center;
    TextVertical vertical = TextVertical::Middle;
    bool wraps = true;
    float fewestSize = 0, lineSpacing = 1, letterSpacing = 0;
    float weight = 0; // what each stroke grows by on either side, as a share of the size; not in Japanese
    float outline = 0; // in units, up to a sixth of the size
    Color outlineColor{0, 0, 0, 1};
    Vector2 shadow;
    Color shadowColor{0, 0, 0, 0.35f};
    int mostLines = 0; // 0 for as many as there are; the last one ends with "…"

    std::function<void(std::vector<TextCharacter>&)> bend;
    mutable bool isArranged = false;
    mutable std::vector<TextCharacter> characters;
    mutable std::vector<Line> lines;
    mutable std::vector<std::string> links;
    mutable float shownSize = 0;
    mutable bool overflows = false;
    mutable std::optional<Color> arrangedColor;
};

}
