/*
 * Turns a click on a text into a call of the click binding: the screen position is brought into
 * the node, and the Text beside it names the link there, if any.
 */
#include "engine/text/TextLinks.h"

#include "engine/drawing/Canvas.h"
#include "engine/text/Text.h"

namespace Engine
{

REGISTER(TextLinks)

void TextLinks::OnCreated() { Ptr(GetNode().Get<Text>())->SetTouchable(true); }

void TextLinks::OnPointerClick(PointerEvent& event)
{
    const Canvas* canvas = GetNode().GetAbove<Canvas>();
    // The main camera stands in when no canvas is above the node.
    const Vector2 at = ScreenToLocal(GetNode(), event.position, canvas ? canvas->GetCamera() : Ptr<Camera>(Camera::Main()));
    if (const std::optional<std::string> link = Ptr(GetNode().Get<Text>())->LinkAt(at)) click.Invoke(GetNode(), {&*link, 1});
}

}
