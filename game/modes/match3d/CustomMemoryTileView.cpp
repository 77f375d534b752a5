/*
 * Fades and squeezes the pictures of one slot by short tweens, each kept in a field of its own, so
 * that glow, shadow and bounce do not disturb one another.
 */
#include "game/modes/match3d/CustomMemoryTileView.h"

#include "engine/drawing/Fades.h"

namespace Custom::Match3D
{

REGISTER(CustomMemoryTileView)

void CustomMemoryTileView::Init()
{
    warningTween = FadeTo(*warning, 0, 0);
    shadowTween = FadeTo(*shadow, 0, 0);
}

void CustomMemoryTileView::Bounce()
{
    GetNode().SetScale({1.12f, 0.88f, 1});
    bounce = ScaleTo(GetNode(), 1, 0.25f).SetEase(EaseKind::OutBack);
}

void CustomMemoryTileView::SetWarning(bool isOn)
{
    // One round takes 1.4 seconds and repeats until another tween takes its field.
    if (isOn)
        warningTween = Sequence::Make().Append(FadeTo(*warning, 1, 0.7f)).Append(FadeTo(*warning, 0, 0.7f)).SetTarget(*this).SetLoops(-1);
    else if (warningTween.IsRunning()) warningTween = FadeTo(*warning, 0, 0.2f);
}

void CustomMemoryTileView::SetShadow(bool isOn) { shadowTween = FadeTo(*shadow, isOn ? 1.f : 0.f, isOn ? 0.3f : 0.1f); }

}
