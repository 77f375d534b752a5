/*
 * Walks once through a text and splits it into plain characters and pieces that each have one
 * look. A tag that is understood ends the piece before it and then changes the current look;
 * anything else goes into the plain text as it was typed. AsWritten is the counterpart: it marks
 * each '<' of foreign words so that the walk copies it without looking for a tag.
 */
#include "engine/text/TaggedText.h"

#include "engine/core/Describe.h"
#include "engine/resources/Styles.h"
#include "engine/text/AsWritten.h"

namespace Engine
{

constexpr char notATag = '\x01'; // before a '<'

std::string AsWritten(std::string_view words)
{
    std::string written;
    for (const char c : words)
    {
        // A mark that is already in the words is dropped, or it would take the next character
        // along unread.
        if (c == '<') written += notATag;
        if (c != notATag) written += c;
    }
    return written;
}

TaggedText::TaggedText(std::string_view text)
{
    while (!text.empty())
    {
        if (text.front() == notATag)
        {
            plain += text.substr(1, 1);
            text.remove_prefix(std::min<size_t>(text.size(), 2));
            continue;
        }
        // A '<' that begins no known tag is copied alone, and reading goes on right behind it, so
        // in "<x<b>" the b still counts.
        if (const size_t end = text.front() == '<' ? text.find('>') : text.npos; end != text.npos)
        {
            const std::string_view tag = text.substr(1, end - 1), name = tag.substr(0, tag.find('='));
            // For color=red the value is red; for a plain b the minimum keeps the start within the
            // tag, and the value is empty.
            std::string_view value = tag.substr(std::min(name.size() + 1, tag.size()));
            if (value.size() > 1 && value.starts_with('"') && value.ends_with('"')) value = value.substr(1, value.size() - 2);
            if (ReadTag(name, value))
            {
                text.remove_prefix(end + 1);
                continue;
            }
        }
        plain += text.front();
        text.remove_prefix(1);
    }
    EndPiece();
}

// Pieces follow each other without gaps, and an empty one is not added. It stores the current
// look, so it has to run before the look changes.
void TaggedText::EndPiece(Ref<Sprite> sprite)
{
    const size_t begin = pieces.empty() ? 0 : pieces.back().end;
    if (plain.size() > begin) pieces.push_back({begin, plain.size(), look, std::move(sprite)});
}

bool TaggedText::ReadTag(std::string_view name, std::string_view value)
{
    if (name == "br")
    {
        plain += '\n';
        return true;
    }
    if (name == "sprite")
    {
        const Ref<Sprite> sprite = Sprite::Named(Styles::SpriteOfIcon(value));
        if (!sprite) return false;
        // The placeholder gets a piece of its own, so the text before it must be closed first.
        EndPiece();
        plain += "\uFFFC";
        EndPiece(sprite);
        return true;
    }
    Look next = look;
    if (name.starts_with('/'))
    {
        const auto last = std::find_if(open.rbegin(), open.rend(), [&](const auto& tag) { return tag.first == name.substr(1); });
        if (last == open.rend()) return false;
        next = last->second;
        // Closing a tag also drops those opened inside it, since the look from before it knows
        // nothing of them.
        open.erase(std::prev(last.base()), open.end());
    }
    else if (Open(name, value, next)) open.emplace_back(name, look);
    else return false;
    EndPiece();
    look = next;
    return true;
}

bool TaggedText::Open(std::string_view name, std::string_view value, Look& next)
{
    if (name == "b") return next.isBold = true;
    if (name == "color") return FromText(next.color.emplace(), value);
    if (name == "indent") return FromText(next.indent, value.substr(0, value.find("px")));
    if (name == "size")
    {
        // As an example, 50% is kept as -0.5 and 30 as 30.
        const bool isShare = value.ends_with('%');
        if (!FromText(next.size, value.substr(0, value.size() - isShare))) return false;
        if (isShare) next.size /= -100;
        return true;
    }
    if (name == "link")
    {
        next.link = int(links.size());
        links.emplace_back(value);
        return true;
    }
    const Styles::Style* style = name == "style" || name == "material" ? Styles::Find(value) : nullptr;
    if (!style) return false;
    // A style without an outline switches the text's own off, and the assignments below need a
    // value to write to.
    next.outline = 0;
    for (const auto& [field, setting] : *style)
    {
        if (field == "color") FromText(next.color.emplace(), setting);
        else if (field == "size") FromText(next.size, setting);
        else if (field == "outline") FromText(*next.outline, setting);
        else if (field == "outlineColor") FromText(next.outlineColor.emplace(), setting);
    }
    return true;
}

}
