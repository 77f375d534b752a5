/*
 * Shows a rainbow piece over the board that shoots beams at tiles and makes the pieces there
 * shake. The shared base creates the piece and keeps weak lists of beams and shakes for the later
 * cleanup. One animator is driven from outside, beam by beam: OnAppearDynamicRainbow must come
 * first, since the disappearing needs the piece it creates. The other runs the whole show in
 * Animate, row by row, and reports the tiles itself. In both, small guard objects see to the
 * cleanup on each way out.
 */
#include "game/views/effects/RainbowAnimator.h"

#include "game/data/Extensions.h"
#include "game/data/SimpleSound.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/views/pieces/GameParametersManager.h"
#include "match3/model/IGameInitializer.h"

namespace Custom
{

Ptr<EffectHandler> ShootBeam(std::string_view effectName, Vector3 from, Vector3 to, float seconds, std::function<void()> onArrived)
{
    const Ptr<EffectHandler> beam = EffectHandler::CreateEffect(effectName, from);
    if (!beam) return nullptr;
    Node& node = beam->GetNode();
    const Vector2 way = to - from;
    // A tween still running on this node would work against the growth set up below.
    Tweens::KillTarget(node);
    node.SetAngle(std::atan2(way.y, way.x) * 180 / Pi);
    node.SetScale({0, 1, 1});
    // The length is the X scale, which takes the beam to be one unit long: a way of (3, 4) grows
    // to 5 at about 53 degrees. If no effect could be made, onArrived is never called.
    Tween& growth = ScaleTo(node, {way.Length(), 1, 1}, seconds);
    if (onArrived) growth.OnComplete(std::move(onArrived));
    return beam;
}

/// In whole milliseconds.
static double DrawPause(float share = 1) { return Extensions::ToMilliseconds(GameParameters().beamChargeInterval.Draw() * share) * 0.001; }

// ---- what all of them do

void RainbowOverBoard::CreateRainbow(PlayGameView& view, const Tile& tile)
{
    const auto& templates = view.Controller()->Initializer().EntityTemplates();
    const auto found = templates.find(EntityIndex::RAINBOW_PIECE);
    // A clone, so that showing it leaves the level's template alone.
    const Ref<Entity> piece = found == templates.end() ? nullptr : found->second->Clone();
    if (!piece.Get() || !dynamic_cast<CustomRainbowPiece*>(piece.Get())) throw std::invalid_argument("Cannot Find CustomRainbowPiece");
    const Ptr<View::EntityView> made = View::ViewFactory::CreateEntityView(view.Controller(), nullptr, *piece);
    // Stored before the check below can throw, so DestroySelf can still release the view.
    if (made) rainbow.emplace(made, piece);
    if (!dynamic_cast<CustomRainbowPieceView*>(made.Get())) throw std::invalid_argument("Cannot Find CustomRainbowPieceView");
    Rainbow().ResetRenderers(SortingLayer::GameEffect, "MaskSprite0");
    Rainbow().ResetTrigger();
    made->Transform().SetParent(view.GetCameraOffset(), false);
    made->Transform().SetPosition(view.GetTileView(tile)->GetNode().Position());
}

void RainbowOverBoard::CreateBeam(PlayGameView& view, const Tile& from, const Tile& to, float shakeSeconds, bool isHeard)
{
    const Ptr<View::TileView> origin = view.GetTileView(from), goal = view.GetTileView(to);
    if (!origin || !goal) return Q7NLogger::LogError("(CreateBeam) startTileView or endTileView is null!");
    // The beam may outlast both the animator and the tile's view, so neither is kept alive or
    // taken for granted.
    const auto arrive = [self = Weak<RainbowOverBoard>(this), goal = Weak<View::TileView>(goal), shakeSeconds, isHeard]
    {
        // Looked up on arrival, so it is the piece standing there then that shakes. An empty tile
        // shakes nothing, but the sound is still heard.
        auto* piece = self && goal ? dynamic_cast<CustomEntityView*>(goal->GetEntityView(Layer::PIECE).Get()) : nullptr;
        if (piece) self->shakes.emplace_back(&piece->AnimateShake(shakeSeconds));
        if (isHeard) SimpleSound::Play("Rainbow_addSFX", false, 0.02f, 0.6f);
    };
    const float seconds = GameParameters().beamExpandRandomDuration.Draw();
    if (const auto beam = ShootBeam("RainbowBeam", origin->GetNode().Position(), goal->GetNode().Position(), seconds, arrive))
        beams.emplace_back(beam);
}

void RainbowOverBoard::HideBeams()
{
    // Shakes are left running on purpose of the delayed end; only ClearBeams stops them too.
    for (const Weak<EffectHandler>& beam : std::exchange(beams, {}))
        if (beam) beam->DestroyEffect();
}

void RainbowOverBoard::ClearBeams()
{
    // Growth is stopped first, while the nodes still belong to these beams.
    for (const Weak<EffectHandler>& beam : beams)
        if (beam) Tweens::KillTarget(beam->GetNode());
    HideBeams();
    for (const Weak<Tween>& shake : std::exchange(shakes, {}))
        if (shake) shake->Kill();
}

void RainbowOverBoard::DestroySelf()
{
    rainbow.reset();
    ClearBeams();
}

// ---- one beam after the other

Task<> RainbowAnimator::OnAppearDynamicRainbow(PlayGameView& view, DynamicRainbowAbility& rainbowAbility)
{
    SimpleSound::Play("RainbowAddBlock");
    CreateRainbow(view, *Ptr<Tile>(rainbowAbility.TileOnActivated()));
    Rainbow().AnimateOn();
    co_return;
}

Task<> RainbowAnimator::OnRainbowBeam(PlayGameView& view, RainbowBeamData beamData)
{
    const GameParametersManager& times = GameParameters();
    // The shake is made to last for the longest random delay and the wait after the beams: 0.3 and
    // 0.5 would give 0.8 seconds. The beam is silent, as the sound follows below after the pause.
    CreateBeam(view, *beamData.StartTile, *beamData.TargetTile, times.beamDisappearRamdomDelay.max + times.afterBeamDelay, false);
    co_await view.Controller()->GetClock().Delay(DrawPause(0.4f), view.Controller()->CancellationToken());
    SimpleSound::Play("Rainbow_addSFX", false, 0.02f, 0.6f);
}

Task<> RainbowAnimator::AnimateDisappearAndDestroySelf(PlayGameView& view)
{
    struct End
    {
        RainbowAnimator& animator;
        Cancellation::Token levelToken;
        ~End() { animator.DestroyWithDelay(levelToken).Start(); }
    };
    // Its end starts the delayed cleanup without waiting for it, so the caller goes on after half
    // a second while the pieces still shake.
    const End end{*this, view.Controller()->CancellationToken()};
    Rainbow().AnimateDisappear(view);
    co_await view.Controller()->GetClock().Delay(0.5, end.levelToken);
}

/// What its beams have reached trembles until then.
Task<> RainbowAnimator::DestroyWithDelay(Cancellation::Token levelToken)
{
    HideBeams();
    // Keeps the animator alive through the wait. It must stand before the guard: locals go in
    // reverse order, so DestroySelf runs while this reference still holds.
    const Ref<RainbowAnimator> kept(this);
    struct End
    {
        RainbowAnimator& animator;
        ~End() { animator.DestroySelf(); }
    };
    const End end{*this};
    co_await Frame.Delay(GameParameters().afterBeamDelay, levelToken);
}

// ---- all together

Task<> RainbowHitAnimator::Animate(PlayGameView& view, Tile& startTile, std::vector<Tile*> affectedTiles,
                                   AbilityHandler::TileCallback onTileComplete)
{
    struct End
    {
        RainbowHitAnimator& animator;
        ~End() { animator.DestroySelf(); }
    };
    const End end{*this};
    Clock& clock = view.Controller()->GetClock();
    const Cancellation::Token levelToken = view.Controller()->CancellationToken();
    // Highest row first, and from the right within a row: (1, 2), (3, 5), (0, 5) becomes (3, 5),
    // (0, 5), (1, 2). AnimateBeams relies on it, since it finds a new row by comparing neighbours
    // in the list.
    std::ranges::stable_sort(affectedTiles, std::greater(), [](const Tile* tile) { return std::pair(tile->Y(), tile->X()); });
    SimpleSound::Play("RainbowAddBlock");
    CreateRainbow(view, startTile);
    co_await AnimateBeams(view, startTile, affectedTiles).OrThrow();
    Rainbow().AnimateDisappear(view);
    co_await clock.Delay(0.5, levelToken);
    // The tiles are reported only after all beams are out and the rainbow has had half a second to
    // go, the start first and the rest in the same moment.
    onTileComplete(startTile);
    for (Tile* tile : affectedTiles) onTileComplete(*tile);
    // Beams and shakes end here, but the rainbow's view stays for another half second until the
    // guard releases it.
    ClearBeams();
    co_await clock.Delay(0.5, levelToken);
}

Task<> RainbowHitAnimator::AnimateBeams(PlayGameView& view, Tile& startTile, std::vector<Tile*> affectedTiles)
{
    const GameParametersManager& times = GameParameters();
    const float shakeSeconds = times.beamDisappearRamdomDelay.max + times.afterBeamDelay + 0.6f;
    if (!affectedTiles.empty()) Rainbow().AnimateOn();
    for (size_t i = 0; i < affectedTiles.size(); ++i)
    {
        // Pauses only between rows. The beams of one row start together, and the first row starts
        // without a pause.
        if (i > 0 && affectedTiles[i]->Y() != affectedTiles[i - 1]->Y())
            co_await view.Controller()->GetClock().Delay(DrawPause(), view.Controller()->CancellationToken());
        CreateBeam(view, startTile, *affectedTiles[i], shakeSeconds, true);
    }
}

}
