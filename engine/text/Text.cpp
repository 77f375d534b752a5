#include "engine/text/Text.h"

#include "engine/core/Log.h"
#include "engine/drawing/Painter.h"

namespace Engine
{

namespace
{

std::vector<Text*> shown;

struct Style
{
    std::optional<Color> color;
    float size = 0; // in units; below 0 in shares of the text's own
    bool isBold = false;
};

/// A piece of text of one style, without its tags.
struct Piece
{
    std::string_view text;
    Style style;
    size_t start; // in the text without tags
};

/// Splits a text at its tags. `plain` gets the text without them.
std::vector<Piece> Parse(std::string_view text, std::string& plain)
{
    struct Part
    {
        size_t begin, end;
        Style style;
    };
    std::vector<Part> parts;
    std::vector<std::pair<std::string_view, Style>> open;
    Style style;
    size_t begin = 0;
    const auto cut = [&]
    {
        if (plain.size() > begin) parts.push_back({begin, plain.size(), style});
        begin = plain.size();
    };
    plain.clear();
    while (!text.empty())
    {
        const size_t end = text.front() == '<' ? text.find('>') : text.npos;
        if (end == text.npos)
        {
            plain += text.front();
            text.remove_prefix(1);
            continue;
        }
        const std::string_view tag = text.substr(1, end - 1), name = tag.substr(0, tag.find('=')),
                               value = tag.substr(std::min(name.size() + 1, tag.size()));
        Style next = style;
        bool isTag = true;
        if (name == "br") plain += '\n';
        else if (name == "b") next.isBold = true;
        else if (name == "color")
        {
            Color color;
            if ((isTag = FromText(color, value))) next.color = color;
        }
        else if (name == "size")
        {
            const bool isShare = value.ends_with('%');
            isTag = FromText(next.size, value.substr(0, value.size() - isShare));
            if (isShare) next.size /= -100;
        }
        else if (name.starts_with('/'))
        {
            const auto from =
                std::ranges::find_if(open.rbegin(), open.rend(), [&](const auto& one) { return one.first == name.substr(1); });
            if ((isTag = from != open.rend()))
            {
                next = from->second;
                open.erase(std::prev(from.base()), open.end());
            }
        }
        else isTag = false;
        if (!isTag)
        {
            plain += text.front();
            text.remove_prefix(1);
            continue;
        }
        if (name != "br")
        {
            cut();
            if (!name.starts_with('/')) open.emplace_back(name, style);
            style = next;
        }
        text.remove_prefix(end + 1);
    }
    cut();
    std::vector<Piece> pieces;
    for (const Part& part : parts)
        pieces.push_back({std::string_view(plain).substr(part.begin, part.end - part.begin), part.style, part.begin});
    return pieces;
}

/// Chinese characters and kana may begin and end a line anywhere; Korean and Latin words stay whole.
bool IsWide(char32_t c)
{
    return (c >= 0x2E80 && c < 0x3130) || (c >= 0x3190 && c < 0xA4D0) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0);
}
bool MayNotBegin(char32_t c)
{
    static constexpr std::u32string_view closing =
        U"、。，．・：；？！゛゜ヽヾゝゞ々ー）］｝〕〉》」』】〙〗〟ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ!?,.:;)]}%…";
    return closing.find(c) != closing.npos;
}
bool MayNotEnd(char32_t c)
{
    static constexpr std::u32string_view opening = U"（［｛〔〈《「『【〘〖〝([{";
    return opening.find(c) != opening.npos;
}

}

REGISTER(Text)

Text::Text() { SetTouchable(false); }

void Text::SetText(std::string value)
{
    key.clear();
    if (value == text) return;
    text = std::move(value);
    Change();
}

void Text::SetKey(std::string value)
{
    key = std::move(value);
    text = key.empty() ? "" : Localize(key);
    Change();
}

void Text::OnCreated()
{
    if (!key.empty()) SetKey(key);
}

void Text::OnEnabled()
{
    Renderer::OnEnabled();
    shown.push_back(this);
    if (!key.empty()) SetKey(key); // the language may have changed meanwhile
}

void Text::OnDisabled()
{
    std::erase(shown, this);
    Renderer::OnDisabled();
}

void Text::LanguageChanged()
{
    for (Text* one : std::vector(shown))
        if (!one->key.empty()) one->SetKey(one->key);
}

void Text::Arrange() const
{
    if (isArranged && arrangedColor == GetColor()) return;
    isArranged = true;
    arrangedColor = GetColor();
    const Vector2 room = GetNode().Size();
    shownSize = size;
    Vector2 taken = Arrange(size, wraps ? room.x : 0);
    if (fewestSize > 0 && room.x > 0)
    {
        const auto fits = [&] { return taken.x <= room.x + 0.01f && (room.y <= 0 || taken.y <= room.y + 0.01f); };
        if (!fits())
        {
            float small = fewestSize, large = size; // the largest size that fits, to half a unit
            while (large - small > 0.5f)
            {
                shownSize = (small + large) / 2;
                taken = Arrange(shownSize, wraps ? room.x : 0);
                (fits() ? small : large) = shownSize;
            }
            shownSize = small;
            Arrange(shownSize, wraps ? room.x : 0);
        }
    }
    Place();
    if (bend) Guard([&] { bend(characters); });
}

Vector2 Text::PreferredSize(float width) const
{
    isArranged = false; // the layout at hand is lost over it
    return Arrange(size, width);
}

Vector2 Text::Arrange(float fontSize, float width) const
{
    characters.clear();
    lines.clear();
    lineCount = 0;
    if (!font) const_cast<Text*>(this)->font = Font::Default();
    if (!font || text.empty()) return {};

    const std::vector<Piece> pieces = Parse(text, arrangedText);
    const float spacing = letterSpacing * fontSize / size;
    std::vector<float> sizes; // of each character, for the heights of the lines
    for (const Piece& piece : pieces)
    {
        const float pieceSize = piece.style.size == 0  ? fontSize
                                : piece.style.size < 0 ? -piece.style.size * fontSize
                                                       : piece.style.size * fontSize / size;
        for (size_t at = 0; at < piece.text.size();)
        {
            const size_t end = std::min(piece.text.find('\n', at), piece.text.size());
            placed.clear();
            font->Shape(piece.text.substr(at, end - at), placed);
            for (const Font::Placed& one : placed)
            {
                size_t first = at + one.start;
                const size_t index = piece.start + first;
                const char32_t character = NextCharacter(piece.text, first);
                const Rect form{one.form->place.x * pieceSize + one.offset.x * pieceSize,
                                one.form->place.y * pieceSize + one.offset.y * pieceSize, one.form->place.width * pieceSize,
                                one.form->place.height * pieceSize};
                characters.push_back({character,
                                      index,
                                      0,
                                      {{form.x, form.y}, {form.Right(), form.y}, {form.Right(), form.Top()}, {form.x, form.Top()}},
                                      {},
                                      one.advance * pieceSize + spacing,
                                      one.form,
                                      piece.style.color.value_or(Color()) * GetColor(),
                                      piece.style.isBold ? 0.06f : 0,
                                      form.width > 0});
                sizes.push_back(pieceSize);
            }
            at = end;
            if (at < piece.text.size())
            {
                characters.push_back({U'\n', piece.start + at, 0, {}, {}, 0, nullptr, {}, 0, false});
                sizes.push_back(pieceSize);
                ++at;
            }
        }
    }

    Vector2 taken;
    const auto addLine = [&](size_t first, size_t end)
    {
        float lineWidth = 0, tallest = first < sizes.size() ? sizes[std::min(first, sizes.size() - 1)] : fontSize;
        size_t last = end;
        while (last > first && (characters[last - 1].character == ' ' || characters[last - 1].character == '\n'))
            --last; // blanks at the end hang out
        for (size_t i = first; i < end; ++i) tallest = i == first ? sizes[i] : std::max(tallest, sizes[i]);
        for (size_t i = first; i < last; ++i) lineWidth += characters[i].advance;
        lines.push_back({first, end, lineWidth, tallest * font->LineHeight() * lineSpacing, tallest * font->Ascent()});
        taken = {std::max(taken.x, lineWidth), taken.y + lines.back().height};
    };
    size_t first = 0, breakAt = 0;
    float at = 0;
    for (size_t i = 0; i < characters.size(); ++i)
    {
        const char32_t character = characters[i].character;
        if (character == '\n')
        {
            addLine(first, i + 1);
            first = breakAt = i + 1;
            at = 0;
            continue;
        }
        const char32_t before = i > first ? characters[i - 1].character : 0;
        if (i > first && ((before == ' ' && character != ' ') || before == '-' ||
                          ((IsWide(before) || IsWide(character)) && !MayNotBegin(character) && !MayNotEnd(before))))
            breakAt = i;
        at += characters[i].advance;
        if (width <= 0 || at <= width + 0.01f || character == ' ' || i == first) continue;
        const size_t from = breakAt > first ? breakAt : i; // a word that is wider than the line breaks anywhere
        addLine(first, from);
        first = breakAt = from;
        at = 0;
        for (size_t k = first; k <= i; ++k) at += characters[k].advance;
    }
    if (first < characters.size() || (!characters.empty() && characters.back().character == '\n')) addLine(first, characters.size());
    lineCount = int(lines.size());
    return taken;
}

void Text::Place() const
{
    if (lines.empty()) return;
    if (mostLines > 0 && int(lines.size()) > mostLines)
    {
        lines.resize(size_t(mostLines));
        lineCount = mostLines;
        characters.resize(lines.back().end);
        for (size_t i = lines.back().end; i-- > lines.back().first && lines.back().end - i <= 3;)
        {
            std::vector<Font::Placed> dots;
            font->Shape(".", dots);
            TextCharacter& last = characters[i];
            const Rect& form = dots.front().form->place;
            last.form = dots.front().form;
            last.isVisible = true;
            last.advance = dots.front().advance * shownSize;
            last.corners[0] = {form.x * shownSize, form.y * shownSize};
            last.corners[1] = {form.Right() * shownSize, form.y * shownSize};
            last.corners[2] = {form.Right() * shownSize, form.Top() * shownSize};
            last.corners[3] = {form.x * shownSize, form.Top() * shownSize};
        }
    }
    const Rect room = GetNode().LocalRect();
    float height = 0;
    for (const Line& line : lines) height += line.height;
    float top = vertical == TextVertical::Top      ? room.Top()
                : vertical == TextVertical::Bottom ? room.y + height
                                                   : room.Center().y + height / 2;
    for (size_t number = 0; number < lines.size(); ++number)
    {
        const Line& line = lines[number];
        float x = align == TextAlign::Left    ? room.x
                  : align == TextAlign::Right ? room.Right() - line.width
                                              : room.Center().x - line.width / 2;
        const float base = top - (line.height - line.height / lineSpacing) / 2 - line.ascent;
        for (size_t i = line.first; i < line.end; ++i)
        {
            TextCharacter& character = characters[i];
            character.line = int(number);
            character.origin = {x, base};
            for (Vector3& corner : character.corners) corner += character.origin;
            x += character.advance;
        }
        top -= line.height;
    }
}

void Text::Draw(Painter& painter)
{
    Arrange();
    painter.SetColor({}); // outline and shadow have colours of their own
    const auto draw = [&](Vector3 offset, float width, std::optional<Color> color)
    {
        // the field falls from inside to outside over 16 texels of 48 to the font's size
        const float edge = std::max(0.5f - width / std::max(shownSize, 1.f) * 48 / 16, 0.02f);
        for (const TextCharacter& character : characters)
        {
            if (!character.isVisible) continue;
            const Rect& part = character.form->part;
            const Color tint = color ? color->WithAlpha(color->a * character.color.a) : character.color;
            const Painter::Corner corners[4] = {{character.corners[0] + offset, {part.x, part.y}, tint},
                                                {character.corners[1] + offset, {part.Right(), part.y}, tint},
                                                {character.corners[2] + offset, {part.Right(), part.Top()}, tint},
                                                {character.corners[3] + offset, {part.x, part.Top()}, tint}};
            painter.Draw(character.form->surface, corners, std::max(edge - character.weight, 0.02f));
        }
    };
    if (shadow != Vector2()) draw(shadow, outline, shadowColor);
    if (outline > 0) draw({}, outline, outlineColor);
    draw({}, 0, {});
}

}
