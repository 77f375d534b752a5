/*
 * Turns a tagged text into placed characters and draws them. Arrange takes the tags off, has the
 * font shape the pieces, finds where lines may break, fills the lines and moves them into the
 * node's rectangle; after that it only repaints until isArranged is reset. Draw and LinkAt both
 * call it first, so the layout is made when it is needed. The steps hand their results on in
 * characters, lines and the shared breaks, and each relies on the one before. Enabled texts are
 * also listed in shown, through which a change of language reaches them.
 */
#include "engine/text/Text.h"

#include "engine/core/Log.h"
#include "engine/drawing/Painter.h"
#include "engine/resources/Styles.h"
#include "engine/text/ReadingOrder.h"

#include <linebreak.h>

namespace Engine
{

namespace
{

// The enabled texts, not owned. OnDisabled has to take a text out again, or LanguageChanged would
// follow a dead pointer.
std::vector<Text*> shown;

constexpr float spriteHeight = 1.2f, spriteMiddle = 0.34f, spriteGap = 0.06f; // in shares of the font's size; the middle of a digit

/// A sprite or an emoji, which have colours of their own.
bool IsPicture(const TextCharacter& character) { return character.sprite || character.surface.kind == Surface::Own; }
bool IsBlank(const TextCharacter& character) { return character.character == ' ' || character.character == '\n'; }

// Corners are relative to the character's origin until Place adds it. They go round the rectangle
// in the order in which Draw pairs them with the corners of the part.
void SetCorners(TextCharacter& character, const Rect& place)
{
    character.corners[0] = {place.x, place.y};
    character.corners[1] = {place.Right(), place.y};
    character.corners[2] = {place.Right(), place.Top()};
    character.corners[3] = {place.x, place.Top()};
    character.isVisible = place.width > 0;
}

// The font gives everything in shares of its size: a form 0.5 wide is 20 units wide at size 40.
void SetForm(TextCharacter& character, const Font::Placed& placed)
{
    const Rect& form = placed.form->place;
    const float size = character.size;
    SetCorners(character, {(form.x + placed.offset.x) * size, (form.y + placed.offset.y) * size, form.width * size, form.height * size});
    character.surface = placed.form->surface;
    character.part = placed.form->part;
    character.advance = placed.advance * size;
}

void SetPicture(TextCharacter& character, const Ref<Sprite>& sprite)
{
    // At size 20 a sprite of 64 by 32 becomes 24 high and 48 wide; with a gap of 1.2 on either
    // side it advances by 50.4.
    const float size = character.size, height = size * spriteHeight, width = height * sprite->Size().x / sprite->Size().y;
    SetCorners(character, {size * spriteGap, size * spriteMiddle - height / 2, width, height});
    character.sprite = sprite;
    character.advance = width + 2 * size * spriteGap;
}

bool IsHiragana(char32_t one) { return one >= 0x3041 && one <= 0x309F; }
bool IsHangul(char32_t one) { return one >= 0xAC00 && one <= 0xD7A3; }
bool IsDigit(char32_t one) { return one >= '0' && one <= '9'; }

/// Japanese is written without blanks. What follows a word in hiragana belongs to it, and the next phrase begins with another script.
bool BeginsPhrase(char32_t last, char32_t first, char32_t second)
{
    const auto isPolite = [](char32_t one) { return one == U'お' || one == U'ご'; }; // belongs to the word behind it
    // Beyond ASCII, what lies below the hiragana or above U+FF00 counts as punctuation, such as 、
    // and ！. isalnum is asked only about ASCII, as it is not defined for large values.
    const bool isPunctuation = last < 128 ? !std::isalnum(int(last)) : last < 0x3041 || last > 0xFF00;
    if (isPunctuation || last == U'を') return true;
    const bool isPoliteWord = isPolite(first) && !IsHiragana(second);
    // After kanji or katakana the word goes on, so 東京駅 stays together; only a polite word such as
    // お茶 begins anew.
    if (!IsHiragana(last)) return isPoliteWord;
    if (last == U'う' && first == U'一') return false; // もう一度
    const auto isOneOf = [](char32_t one, std::u32string_view some) { return some.find(one) != some.npos; };
    if (isOneOf(last, U"いきしちびみりえけせぜべめれ") && isOneOf(first, U"込消直合取継替出続始終返付")) return false; // a verb of two
    // In 私はお茶 a phrase begins before お, as a kanji follows it, but not between お and 茶.
    return IsHiragana(first) ? isPoliteWord : !isPolite(last);
}

/// The library ends the program over a flag's letters, and over what is no character.
char32_t AsKnownToTheLibrary(char32_t one) { return one == 0xFFFF || (one >= 0x1F1E6 && one <= 0x1F1FF) ? U'一' : one; }

// The order counts: BreakLines takes everything up to May as a place where a line may end.
enum class Break : char { Must, May, InsidePhrase, Never };
// It is shared by all texts, so it fits only the one whose FindBreaks ran last.
std::vector<Break> breaks; // after each character of the text that is being laid out

/// Korean words stay whole, and a sprite stays with its number.
void FindBreaks(const std::vector<TextCharacter>& characters)
{
    [[maybe_unused]] static const bool isReady = (init_linebreak(), true);
    std::vector<utf32_t> text;
    for (const TextCharacter& one : characters)
        text.push_back(one.sprite || IsHangul(one.character) ? U'a' : AsKnownToTheLibrary(one.character));
    std::vector<char> found(text.size());
    set_linebreaks_utf32(text.data(), text.size(), "", found.data());
    // One hiragana anywhere makes the whole text Japanese; a text of kanji alone keeps the
    // library's breaks.
    const bool isJapanese = std::ranges::any_of(text, IsHiragana);
    // Two zeros behind the end let the loop look two characters ahead. From here on the text is
    // longer than found, which therefore bounds the loop.
    text.insert(text.end(), 2, 0);
    breaks.clear();
    for (size_t i = 0; i < found.size(); ++i)
    {
        // Before a Latin word in Japanese the library's own answer holds.
        const bool isInWords = isJapanese && (text[i + 1] >= 0x3041 || IsDigit(text[i + 1]));
        const bool isInPhrase = isInWords && !BeginsPhrase(text[i], text[i + 1], text[i + 2]);
        // Only a '\n' forces a new line; a forced break that the library reports elsewhere counts
        // as May at most.
        breaks.push_back(text[i] == '\n'                   ? Break::Must
                         : found[i] > LINEBREAK_ALLOWBREAK ? Break::Never
                         : isInPhrase                      ? Break::InsidePhrase
                                                           : Break::May);
    }
}

// The break after a sentence usually lies behind the blank, so the last character that is no blank
// decides: in "Hi. Go" the break after the blank becomes a must. The point in 3.14 allows no break
// and stays as it is. The last character is left out, or an empty line would follow the text.
void BreakAfterSentences(const std::vector<TextCharacter>& characters)
{
    for (size_t i = 0, last = 0; i + 1 < characters.size(); ++i)
    {
        if (!IsBlank(characters[i])) last = i;
        const bool isSentence = std::u32string_view(U".!?。！？").find(characters[last].character) != std::u32string_view::npos;
        if (breaks[i] == Break::May && isSentence) breaks[i] = Break::Must;
    }
}

}

REGISTER(Text)

Text::Text() { SetTouchable(false); }

void Text::SetText(std::string value)
{
    // The key goes even when the text stays the same, or the next change of language would replace
    // a text that was set directly.
    key.clear();
    if (value == text) return;
    text = std::move(value);
    Change();
}

void Text::SetKey(std::string value)
{
    // There is no shortcut for an equal key, because OnEnabled and LanguageChanged set the same
    // one again to get its words in the present language.
    key = std::move(value);
    text = key.empty() ? "" : Localize(key);
    Change();
}

bool Text::SetStyle(std::string_view name)
{
    const Styles::Style* found = Styles::Find(name);
    if (!found)
    {
        Log::Warning(fmt::format("there is no style {}", name));
        return false;
    }
    style = name;
    // A style that does not mention outline or shadow means none, so what an earlier style left is
    // cleared before the fields are read.
    outline = 0;
    shadow = {};
    Change();
    for (const auto& [fieldName, value] : *found)
    {
        const Field* field = RegisteredDescription().FindField(fieldName);
        // A field needs a registered type that can be read from text. The first that fails ends
        // the loop, and those set before it keep their new values.
        if (field && field->type().fromText && field->type().fromText(field->In(*this), value)) continue;
        Log::Warning(fmt::format("the style {} cannot set {} to \"{}\"", name, fieldName, value));
        return false;
    }
    return true;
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
    // The loop goes over a copy, so that it stays valid if shown changes while a text is being
    // set.
    for (Text* one : std::vector(shown))
        if (!one->key.empty()) one->SetKey(one->key);
}

void Text::Arrange() const
{
    // While the layout holds, only the colour can need work.
    if (isArranged) return Paint();
    isArranged = true;
    const TaggedText tagged(text);
    links = tagged.links;
    // A width of 0 stands for no limit in BreakLines.
    const float room = wraps ? GetNode().Size().x : 0;
    Vector2 taken = Arrange(tagged, shownSize = size, room);
    if (fewestSize > 0 && fewestSize < size && !Fits(taken, 0))
    {
        float small = fewestSize, large = size; // the largest size that fits, to half a unit
        while (large - small > 0.5f)
        {
            shownSize = (small + large) / 2;
            (Fits(Arrange(tagged, shownSize, room), 0) ? small : large) = shownSize;
        }
        // The size tried last may have been too large, so the layout is made again at the one to
        // be kept. That is fewestSize itself when nothing larger fitted, and then the text may
        // still overflow.
        taken = Arrange(tagged, shownSize = small, room);
    }
    overflows = !Fits(taken, shownSize / 4); // so much of a line's height is empty
    // With mostLines set, EndWithDots may have cut the characters, and breaks would no longer
    // match them.
    if (align == TextAlign::Center && lines.size() > 1 && !overflows && mostLines == 0)
    {
        // As many lines, but all about as long, so that no word is left alone; and each sentence on its own, where that suffices.
        const auto fitsInto = [&, count = lines.size()](float width)
        {
            BreakLines(width);
            return lines.size() <= count && std::ranges::none_of(lines, &Line::endsInWord);
        };
        // The width is halved in between: wide is one that has worked, narrow one that has not or
        // is half the widest line. From 200 at size 40 it takes three steps until they are no more
        // than 20 apart.
        float narrow = taken.x / 2, wide = taken.x;
        const std::vector<Break> usual = breaks;
        BreakAfterSentences(characters);
        // If breaks after sentences need more lines or split a word, the usual ones come back,
        // which are known to fit this width.
        if (!fitsInto(wide)) breaks = usual;
        while (wide - narrow > shownSize / 2)
        {
            const float middle = (narrow + wide) / 2;
            (fitsInto(middle) ? wide : narrow) = middle;
        }
        // The last try may have been a width that failed, so the lines are broken once more at the
        // one that works.
        fitsInto(wide);
    }
    Place();
    // The characters are new and have no colour yet; without the reset Paint would find the text's
    // colour unchanged and leave them so.
    arrangedColor.reset();
    Paint();
    // It comes last, so that it gets the characters with their places and colours.
    if (bend) Guard([&] { bend(characters); });
}

bool Text::Fits(Vector2 taken, float spareHeight) const
{
    // A side of 0 or less sets no limit. The hundredth allows for rounding, and a line that ends
    // inside a word counts as not fitting, which makes Arrange try a smaller size.
    const Vector2 room = GetNode().Size();
    return (room.x <= 0 || taken.x <= room.x + 0.01f) && (room.y <= 0 || taken.y <= room.y + spareHeight + 0.01f) &&
           std::ranges::none_of(lines, &Line::endsInWord);
}

/// What has a colour of its own only fades with the text.
void Text::Paint() const
{
    const Color color = GetColor();
    // This both remembers the colour and skips the loop when it is the one already applied.
    if (std::exchange(arrangedColor, color) == color) return;
    for (TextCharacter& character : characters)
    {
        const std::optional<Color> own = IsPicture(character) ? Color() : character.look.color;
        // The two opacities multiply: a tag's colour at 0.5 in a text at 0.5 shows at 0.25.
        character.color = own ? own->WithAlpha(own->a * color.a) : color;
    }
}

Vector2 Text::PreferredSize(float width) const
{
    // Measuring uses the same characters and lines as the real layout, at the full size and
    // without the shrinking, so the next Arrange has to start over.
    isArranged = false; // the layout at hand is lost over it
    return Arrange(TaggedText(text), size, width);
}

Vector2 Text::Arrange(const TaggedText& tagged, float fontSize, float width) const
{
    characters.clear();
    lines.clear();
    if (!font) const_cast<Text*>(this)->font = Font::Default();
    if (!font) return {};
    Shape(tagged, fontSize);
    // The steps below need at least one character: AddLine asks the last one for its size when a
    // line is empty.
    if (characters.empty()) return {};
    FindBreaks(characters);
    BreakLines(width);
    if (mostLines > 0 && int(lines.size()) > mostLines) EndWithDots(width);
    Vector2 taken;
    for (const Line& line : lines) taken = {std::max(taken.x, line.width), taken.y + line.height};
    return taken;
}

void Text::Shape(const TaggedText& tagged, float fontSize) const
{
    // Sizes given in units and the letter spacing shrink along with the text: when a text of size
    // 40 is laid out at 30, a tag's 20 becomes 15.
    const float shrunk = fontSize / size;
    std::vector<Font::Placed> placed;
    for (const TaggedText::Piece& piece : tagged.pieces)
    {
        const auto add = [&](size_t index) -> TextCharacter&
        {
            TextCharacter& added = characters.emplace_back();
            // The start has to be stored first, since NextCharacter moves the index on.
            added.index = index;
            added.character = NextCharacter(tagged.plain, index);
            added.look = piece.look;
            added.size = piece.look.size == 0 ? fontSize : piece.look.size < 0 ? -piece.look.size * fontSize : piece.look.size * shrunk;
            return added;
        };
        if (piece.sprite)
        {
            SetPicture(add(piece.begin), piece.sprite);
            continue;
        }
        for (size_t at = piece.begin; at < piece.end;)
        {
            // The font gets one line at a time. The '\n' between them becomes a character without
            // a form, which FindBreaks turns into the end of a line.
            const size_t end = std::min(tagged.plain.find('\n', at), piece.end);
            placed.clear();
            font->Shape(std::string_view(tagged.plain).substr(at, end - at), placed);
            for (const Font::Placed& one : placed)
            {
                SetForm(add(at + one.start), one);
                characters.back().advance += letterSpacing * shrunk;
            }
            if (end < piece.end) add(end);
            at = end + 1;
        }
    }
}

/// Gives each character its distance from the beginning of its line.
void Text::BreakLines(float width) const
{
    lines.clear();
    // The line begins at first; the other two are the characters behind the latest break between
    // words and the latest one inside a phrase.
    size_t first = 0, breakAt = 0, phraseBreakAt = 0;
    for (size_t i = 0; i < characters.size();)
    {
        TextCharacter& character = characters[i];
        const float begin = i == first ? 0 : characters[i - 1].origin.x + characters[i - 1].advance;
        // An indent is a least distance, so lines that wrap begin there too, while text already
        // beyond it does not move.
        character.origin.x = std::max(begin, character.look.indent);
        // A line takes at least one character, however narrow the width, or the loop would never
        // get on. Blanks do not start a new line.
        if (width > 0 && i > first && !IsBlank(character) && character.origin.x + character.advance > width + 0.01f)
        {
            const bool isOneWord = breakAt <= first; // or one phrase; it is wider than the line, and breaks all the same
            if (isOneWord) breakAt = phraseBreakAt;
            // Going back to the break places the characters behind it anew. With 10 units each and
            // a width of 50, "aa bbb" overflows at the last b; the line ends behind the blank, and
            // the first b starts at 0. Without any break the line ends right before the character
            // that is too much.
            if (breakAt > first) i = breakAt;
            AddLine(std::exchange(first, i), i, isOneWord);
            continue;
        }
        const Break after = breaks[i++];
        if (after <= Break::May) breakAt = i;
        if (after == Break::InsidePhrase) phraseBreakAt = i;
        if (after == Break::Must) AddLine(std::exchange(first, i), i, false);
    }
    // A text that ends in '\n' gets an empty last line here.
    AddLine(first, characters.size(), false);
}

void Text::AddLine(size_t first, size_t end, bool endsInWord) const
{
    float width = 0, tallest = first == end ? characters.back().size : 0;
    for (size_t i = first; i < end; ++i)
    {
        tallest = std::max(tallest, characters[i].size);
        if (!IsBlank(characters[i])) width = characters[i].origin.x + characters[i].advance; // blanks at the end hang out
    }
    lines.push_back({first, end, width, tallest * font->LineHeight() * lineSpacing, tallest * font->Ascent(), endsInWord});
}

void Text::EndWithDots(float width) const
{
    lines.resize(size_t(mostLines));
    // The last line that stays is taken out and added again at the end, because its width and
    // height may change with the dots.
    const size_t first = lines.back().first;
    characters.resize(lines.back().end);
    lines.pop_back();

    std::vector<Font::Placed> placed;
    font->Shape("…", placed);
    // The dots take size and look from the last character, so it has to be copied before any are
    // removed.
    TextCharacter dots = characters.back();
    dots.character = U'…';
    dots.sprite = nullptr;
    SetForm(dots, placed.front());
    const auto after = [&] { return characters.size() > first ? characters.back().origin.x + characters.back().advance : 0; };
    // Blanks go even when there is room, so that the dots follow a word directly. If nothing is
    // left of the line, they stand at its beginning.
    while (characters.size() > first && (IsBlank(characters.back()) || (width > 0 && after() + dots.advance > width)))
        characters.pop_back();
    dots.origin.x = after();
    characters.push_back(dots);
    AddLine(first, characters.size(), false);
}

/// What is written from right to left has been laid out from left to right: it is turned round, and so are the numbers in it, back again.
static void TurnRound(std::span<TextCharacter> line)
{
    while (!line.empty() && IsBlank(line.back())) line = line.first(line.size() - 1);
    std::u32string written;
    for (const TextCharacter& one : line) written += one.character;
    const std::vector<uint8_t> levels = ReadingLevels(written);
    // From the highest level down, each run of at least that level is mirrored, so a number is
    // turned twice and reads forwards again. Four characters 10 wide with levels 1, 1, 2, 2 start
    // at 0, 10, 20, 30; level 2 makes that 0, 10, 30, 20 and level 1 then 30, 20, 0, 10. Only the
    // places change; the characters keep the order of the text.
    for (int level = line.empty() ? 0 : std::ranges::max(levels); level > 0; --level)
        for (size_t first = 0, end = 0; first < line.size(); first = end + 1)
        {
            for (end = first; end < line.size() && levels[end] >= level;) ++end;
            float left = std::numeric_limits<float>::max(), right = 0;
            for (const TextCharacter& one : line.subspan(first, end - first))
                left = std::min(left, one.origin.x), right = std::max(right, one.origin.x + one.advance);
            for (TextCharacter& one : line.subspan(first, end - first)) one.origin.x = left + right - one.origin.x - one.advance;
        }
}

void Text::Place() const
{
    const Rect room = GetNode().LocalRect();
    float height = 0;
    for (const Line& line : lines) height += line.height;
    // y grows upwards, so the lines go down from the top of their block.
    float top = vertical == TextVertical::Top      ? room.Top()
                : vertical == TextVertical::Bottom ? room.y + height
                                                   : room.Center().y + height / 2;
    for (size_t number = 0; number < lines.size(); ++number)
    {
        const Line& line = lines[number];
        // Turning needs distances from the beginning of the line, so it comes before the line is
        // moved to its place.
        TurnRound(std::span(characters).subspan(line.first, line.end - line.first));
        const float left = align == TextAlign::Left    ? room.x
                           : align == TextAlign::Right ? room.Right() - line.width
                                                       : room.Center().x - line.width / 2;
        // What lineSpacing adds is split above and below the line: at a height of 60 and a spacing
        // of 1.5, 20 are added and the base line moves down by 10.
        const float base = top - (line.height - line.height / lineSpacing) / 2 - line.ascent;
        for (size_t i = line.first; i < line.end; ++i)
        {
            TextCharacter& character = characters[i];
            character.line = int(number);
            character.origin = {left + character.origin.x, base};
            // The origin is added to the corners as they stand, so this may happen only once for
            // each layout.
            for (Vector3& corner : character.corners) corner += character.origin;
        }
        top -= line.height;
    }
}

std::optional<std::string> Text::LinkAt(Vector2 local) const
{
    // The links and places are those of the latest layout. The area tested is as wide as the
    // advance, so blanks inside a link count too; at size 20 it reaches from 6 below the base line
    // to 20 above it.
    Arrange();
    for (const TextCharacter& one : characters)
        if (one.look.link >= 0 && Rect{one.origin.x, one.origin.y - one.size * 0.3f, one.advance, one.size * 1.3f}.Contains(local))
            return links[size_t(one.look.link)];
    return std::nullopt;
}

void Text::Draw(Painter& painter)
{
    // Shadows come first, then the outlines, then the characters, each for the whole text, so that
    // no outline covers the letter beside it.
    Arrange();
    painter.SetColor({}); // outline and shadow have colours of their own
    const auto draw = [&](const TextCharacter& character, Vector3 offset, float width, Color tint)
    {
        // the many strokes of a kanji would run together, and the kana beside it should not be fatter
        const bool isDense = character.character >= 0x3000 && !IsHangul(character.character);
        // the field falls from inside to outside over 16 texels of 48 to the font's size
        const float growth = width / std::max(character.size, 1.f) + (isDense ? 0 : weight);
        // A lower edge makes the form broader: an outline of 2 at size 40 is a growth of 0.05 and,
        // without weight or bold, moves the edge from 0.5 to 0.35.
        const float edge = 0.5f - growth * 48 / 16 - (character.look.isBold ? 0.06f : 0);
        if (character.sprite) painter.Prepare(*character.sprite, character.size * spriteHeight / character.sprite->Size().y);
        const Rect& part = character.sprite ? character.sprite->Part() : character.part;
        const Painter::Corner corners[4] = {{character.corners[0] + offset, {part.x, part.y}, tint},
                                            {character.corners[1] + offset, {part.Right(), part.y}, tint},
                                            {character.corners[2] + offset, {part.Right(), part.Top()}, tint},
                                            {character.corners[3] + offset, {part.x, part.Top()}, tint}};
        // The floor keeps the edge above the field's lowest value, which a broad outline would
        // otherwise pass.
        painter.Draw(character.sprite ? character.sprite->From() : character.surface, corners, std::max(edge, 0.02f));
    };
    const auto drawBehind = [&](const TextCharacter& character, Vector3 offset, Color color)
    {
        // The shadow is as broad as the outlined form, and fades with the character it belongs to.
        if (character.isVisible && !IsPicture(character))
            draw(character, offset, character.look.outline.value_or(outline), color.WithAlpha(color.a * character.color.a));
    };
    if (shadow != Vector2())
        for (const TextCharacter& one : characters) drawBehind(one, shadow, shadowColor);
    for (const TextCharacter& one : characters)
        if (one.look.outline.value_or(outline) > 0) drawBehind(one, {}, one.look.outlineColor.value_or(outlineColor));
    for (const TextCharacter& one : characters)
    {
        if (one.isVisible) draw(one, {}, 0, one.color);
        // A link's line runs on under the blanks between its words, but not under one at the end
        // of a line, which the line's width does not count.
        const bool hangsOut = !one.isVisible && &one == &characters[lines[size_t(one.line)].end - 1];
        if (one.look.link >= 0 && !hangsOut)
            painter.Draw({one.origin.x, one.origin.y - one.size * 0.18f, one.advance, one.size * 0.06f}, one.color);
    }
}

}
