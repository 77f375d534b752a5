/*
 * Passes the start and the moves of a drag to ScrollView only while fewer than two fingers are
 * down, but the end of one regardless.
 */
#include "game/lobby/episodes/LevelScrollRect.h"

#include "engine/input/Input.h"

REGISTER(LevelScrollRect)

static bool IsPinch() { return Input::Touches().size() >= 2; }

void LevelScrollRect::OnBeginDrag(PointerEvent& event)
{
    if (!IsPinch()) ScrollView::OnBeginDrag(event);
}

void LevelScrollRect::OnDrag(PointerEvent& event)
{
    if (!IsPinch()) ScrollView::OnDrag(event);
}

void LevelScrollRect::OnEndDrag(PointerEvent& event)
{
    ScrollView::OnEndDrag(event); // it must not stay held
    if (IsPinch()) Stop();
}
