/*
 * Plays popups in and out. The scaling kind chains three tweens on its root. The sliding kind asks
 * for one tween each for curtain, panel and bars, gets null for a part that is absent, and puts
 * the rest into one Sequence that it waits for. Directions become distances through pixelSize,
 * which has to be measured before the first slide.
 */
#include "game/ui/animations/CustomPopupAnimations.h"

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Fades.h"

REGISTER(CustomScaleAnimation)
REGISTER(CustomSlideAnimation)

Task<> CustomScaleAnimation::AnimationIn()
{
    root->SetScale(originScale);
    // Factors apply to originScale, not to the current scale: an original 2 goes to 2.03, then
    // 1.99, and ends at 2 after 0.3 seconds.
    const auto to = [&](float factor, float seconds) -> Tween&
    { return ScaleTo(*root, originScale * factor, seconds).SetEase(EaseKind::OutSine); };
    return Sequence::Make().Append(to(1.015f, 0.16f)).Append(to(0.995f, 0.08f)).Append(to(1, 0.06f)).SetTarget(*root).Ended();
}

Vector2 CustomSlideAnimation::GetPixelSize() const
{
    const Camera* const camera = Camera::Main();
    // Without a main camera the whole screen counts. The largest ratio then scales both axes: 360
    // by 800 pixels give max(1, 2, 1.6) = 2, so 720 by 1600.
    const Vector2 pixels = Screen::Size() * (camera ? camera->Viewport().Size() : Vector2(1, 1));
    // a small window has fewer pixels than its canvas has units: the panel would stop in sight
    return pixels * std::max({1.f, 720 / pixels.x, 1280 / pixels.y});
}

Vector2 CustomSlideAnimation::GetTargetPosition(DIRECTION direction) const
{
    return Q7NModule::Thimbrel::SlideAnimation::Towards(direction) * pixelSize * Vector2(1.2f, 1);
}

Vector2 CustomSlideAnimation::GetTargetPosition(const Node& sideRoot) const
{
    // A top bar 200 high waits at y 200, a bottom one at -200; a node that is neither stays at 0.
    const float side = &sideRoot == topSlideRoot.IfAlive() ? 1 : &sideRoot == bottomSlideRoot.IfAlive() ? -1 : 0;
    return {0, sideRoot.SizeDelta().y * side};
}

Ptr<Tween> CustomSlideAnimation::GetCurtainTween(bool inAnim) const
{
    if (!curtain) return nullptr;
    return ColorTo(*curtain, {0, 0, 0, inAnim ? inCurtainAlpha : 0}, inAnim ? inCurtainDuration : outCurtainDuration);
}

Ptr<Tween> CustomSlideAnimation::GetRootTween(bool inAnim) const
{
    if (!root) return nullptr;
    // With no time to slide, the panel appears or vanishes while the sequence is still being
    // built.
    if ((inAnim ? inDuration : outDuration) == 0) root->SetActive(inAnim);
    return Slide(inAnim, *root, GetTargetPosition(inAnim ? inDirection : outDirection));
}

Ptr<Tween> CustomSlideAnimation::GetSideRootTween(bool inAnim, Ptr<Node> sideRoot) const
{
    if (!sideRoot) return nullptr;
    return Slide(inAnim, *sideRoot, GetTargetPosition(*sideRoot));
}

Tween& CustomSlideAnimation::Slide(bool inAnim, Node& panel, Vector2 outside) const
{
    // Placed at once, not when the tween begins, so a panel held back by inAfterCurtainDelay waits
    // outside.
    panel.SetAnchoredPosition(inAnim ? outside : Vector2());
    if (inAnim) return MoveAnchoredTo(panel, {}, inDuration).SetEase(Ease(inEaseType, inAmplitude));
    return MoveAnchoredTo(panel, outside, outDuration).SetEase(Ease(outEaseType, outAmplitude));
}

Task<> CustomSlideAnimation::AnimationIn()
{
    if (curtain) curtain->SetColor({0, 0, 0, 0});
    return PlayFadeAnim(true);
}

Task<> CustomSlideAnimation::PlayFadeAnim(bool inAnim)
{
    Sequence& all = Sequence::Make();
    // Opening starts the curtain first, closing the panels: by default they leave from 0 to 0.4
    // seconds and the curtain clears from 0.2 to 0.35.
    if (const Ptr<Tween> tween = GetCurtainTween(inAnim)) all.Insert(inAnim ? 0 : outBeforeCurtainDelay, *tween);
    for (const Ptr<Tween> tween : {GetRootTween(inAnim), GetSideRootTween(inAnim, topSlideRoot), GetSideRootTween(inAnim, bottomSlideRoot)})
        if (tween) all.Insert(inAnim ? inAfterCurtainDelay : 0, *tween);
    co_await all.SetTarget(*this).Ended();

    // Runs after closing too, so the bars are back at rest and the root is active; the root's
    // position is left to the next Slide.
    if (root)
    {
        root->SetActive(true);
        root->SetScale(1);
    }
    if (topSlideRoot) topSlideRoot->SetAnchoredPosition({});
    if (bottomSlideRoot) bottomSlideRoot->SetAnchoredPosition({});
}
