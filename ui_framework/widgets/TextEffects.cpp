/*
 * Moves the letters of texts in three ways that share no state. The arch gives its text a callback
 * that turns the corners of the visible letters. The splitter puts a row of nodes, with one text
 * each, in place of a text. The wave works in two halves that meet in hops: a coroutine adds
 * phases letter by letter, and the update of each frame advances them and lifts the corners.
 */
#include "ui_framework/widgets/TextEffects.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/interface/Layout.h"

namespace Q7NModule::Utility
{

using namespace Engine;

REGISTER(ArchText)
REGISTER(TextSplitter)
REGISTER(WaveText)

// ---- an arch

void ArchText::ArrangeText()
{
    if (!textComponent) textComponent = GetNode().Get<Text>();
    if (!textComponent) return;
    // The text keeps this callback and may outlive the component, hence the weak reference.
    textComponent->SetBend([self = Weak<ArchText>(this)](std::vector<TextCharacter>& characters)
    {
        if (self) self->Bend(characters);
    });
}

Vector2 ArchText::RotatePoint(Vector2 point, Vector2 center, float angle)
{
    const float sine = std::sin(angle * Pi / 180), cosine = std::cos(angle * Pi / 180);
    const Vector2 way = point - center;
    return center + Vector2(way.x * cosine - way.y * sine, way.x * sine + way.y * cosine);
}

Vector2 ArchText::GetRotatedPosition(Vector2 center, Vector2 edge, float angle)
{
    return (center + edge) / 2 + RotatePoint((edge - center).Normalized(), {}, angle);
}

void ArchText::Turn(TextCharacter& character, size_t, Vector2 pivot, float angle) const
{
    for (Vector3& corner : character.corners) corner = RotatePoint(corner, pivot, angle);
}

void ArchText::Bend(std::vector<TextCharacter>& characters) const
{
    // With a single letter, half would be zero, and the angle is divided by it.
    if (characters.size() < 2) return;
    const auto middleOf = [](const TextCharacter& first, const TextCharacter& last)
    { return (Vector2(first.corners[0]) + Vector2(last.corners[2])) / 2; };
    const float half = float(characters.size() - 1) / 2;
    const Vector2 center = middleOf(characters.front(), characters.back());
    for (size_t i = 0; i < characters.size(); ++i)
    {
        TextCharacter& character = characters[i];
        if (!character.isVisible) continue;
        // Falls evenly from maxAngle to its negative: 5 letters and 20 degrees give a half of 2
        // and the angles 20, 10, 0, -10, -20. Invisible characters are not turned but still count
        // in i.
        const float angle = maxAngle / half * (half - float(i));
        Turn(character, i, GetRotatedPosition(center, middleOf(character, character), angle), angle);
    }
}

// ---- letters of their own

void TextSplitter::Split()
{
    if (!originalText)
    {
        Log::Error("OriginalText reference not set.");
        return;
    }
    Node& original = originalText->GetNode();
    const Ref<Node> row = Node::Create("SplitRoot", original.Parent());
    row->SetPosition(original.Position());
    LineLayout& layout = row->Add<LineLayout>();
    layout.SetAlign(ChildAlign::MiddleCenter);
    row->SetSiblingIndex(original.SiblingIndex());

    const std::string& text = originalText->GetText();
    for (size_t at = 0; at < text.size();)
    {
        // For the bytes c3 a9, a9 & c0 is 80, so both go into one node.
        size_t end = at + 1;
        while (end < text.size() && (text[end] & 0xc0) == 0x80) ++end; // the rest of a UTF-8 character
        const std::string letter = text.substr(at, end - at);
        at = end;
        const Ref<Node> node = Node::Create("Char_" + letter, row);
        Text& one = node->Add<Text>();
        one.SetFont(originalText->GetFont());
        one.SetFontSize(originalText->FontSize());
        one.SetColor(originalText->GetColor());
        one.SetAlign(TextAlign::Center, TextVertical::Middle);
        one.SetText(letter);
        node->Add<ContentFit>().SetFits(true, false);
    }
    original.SetActive(false);
}

// ---- a wave

void WaveText::OnEnabled()
{
    if (targetText) BounceAnimation().Start();
}

void WaveText::OnDisabled()
{
    for (Hop& hop : hops) Lift(hop, 0); // no letter stays in the air
    hops.clear();
}

Task<> WaveText::BounceAnimation()
{
    const Cancellation::Token token = WhileEnabled();
    co_await Frame.Delay(startDelay, token);
    while (targetText)
    {
        for (size_t i = 0; targetText && i < targetText->Characters().size(); ++i)
        {
            if (!targetText->Characters()[i].isVisible || int(i) < startIndex || int(i) > endIndex) continue;
            co_await Frame.Delay(charInterval, token);
            // Looked up only after the wait, because OnUpdate may erase hops meanwhile.
            auto hop = std::ranges::find(hops, i, &Hop::character);
            if (hop == hops.end()) hop = hops.insert(hop, Hop{.character = i});
            hop->phases.push_back(0);
        }
        co_await Frame.Delay(bounceInterval, token);
    }
}

void WaveText::OnUpdate()
{
    for (Hop& hop : hops)
    {
        // Ended phases go before the sum, so that a hop without any left gets height 0 and is set
        // down by Lift before it is erased below.
        std::erase_if(hop.phases, [](float phase) { return phase >= Pi; });
        float height = 0;
        for (float& phase : hop.phases) height += bounceHeight * std::sin(phase += Frame.Delta * bounceSpeed);
        Lift(hop, height);
    }
    std::erase_if(hops, [](const Hop& hop) { return hop.phases.empty(); });
}

void WaveText::Lift(Hop& hop, float height) const
{
    if (!targetText || hop.character >= targetText->Characters().size()) return; // the text has become shorter
    auto& corners = targetText->Characters()[hop.character].corners;
    // The corners contain the former height only while they are where Lift left them. From 100, a
    // height of 4 leaves the foot at 104, and a height of 7 then adds 3; if a new layout has put
    // it back at 100, the whole 7 is added. At first foot is NaN, which differs from everything.
    if (corners[0].y != hop.foot) hop.height = 0;
    for (Vector3& corner : corners) corner.y += height - hop.height;
    hop.height = height;
    hop.foot = corners[0].y;
}

}
