/*
 * Shows how a rainbow clears its tiles. The hit and merge handlers differ only in the tile the
 * rainbow stands on, and both hand over to a RainbowHitAnimator while the screen is locked. The
 * blocker's handler draws its own beams from its view, waits out a fixed time and then reports all
 * tiles at once.
 */
#include "game/views/effects/RainbowHandlers.h"

#include "game/analytics/NamedFailure.h"
#include "game/data/Extensions.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/views/effects/RainbowAnimator.h"
#include "match3/abilities/HitAbility.h"
#include "match3/model/RectExtension.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using Q7NModule::Core::ScreenLock;

static Task<> ShowRainbow(PlayGameView& view, Tile& start, std::vector<Tile*> affectedTiles, AbilityHandler::TileCallback onTileComplete)
{
    // The lock lives in the coroutine, so it lasts until the animation has ended, even if that
    // ends with an exception.
    const ScreenLock lock;
    co_await New<RainbowHitAnimator>()->Animate(view, start, std::move(affectedTiles), std::move(onTileComplete));
}

Task<> RainbowByHitAbilityHandler::HandleAbility(PlayGameView& view, Ability&, std::vector<Tile*> targetTiles,
                                                 std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    return ShowRainbow(view, OriginOf(targetTiles), std::move(affectedTiles), std::move(onTileComplete));
}

Task<> RainbowByMergeAbilityHandler::HandleAbility(PlayGameView& view, Ability&, std::vector<Tile*> targetTiles,
                                                   std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    // The rainbow stands on the second target tile, so targetTiles needs at least two entries.
    return ReportFailure("RainbowByMergeAbilityHandler",
                         ShowRainbow(view, *targetTiles.at(1), std::move(affectedTiles), std::move(onTileComplete)));
}

/// The beams have left within 0.7 seconds, however many they are. All tiles are hit together.
Task<> CustomHitSameColorByColorChangerAbilityHandler::HandleAbility(PlayGameView& view, Ability& ability, std::vector<Tile*> targetTiles,
                                                                     std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    if (targetTiles.empty() || affectedTiles.empty()) co_return;
    Tile& blockerTile = *targetTiles[0];
    const auto* source = dynamic_cast<IBeamSource*>(view.GetTileView(blockerTile)->GetEntityView(Layer::PIECE).Get());
    if (!source) co_return;

    Clock& clock = view.Controller()->GetClock();
    const Cancellation::Token levelToken = view.Controller()->CancellationToken();
    // The tiles that the blocker covers are held while the beams fly, so nothing drops into them
    // yet.
    std::vector<TileHold> holds;
    if (const IRect* rect = blockerTile.Piece() ? blockerTile.Piece()->As<IRect>() : nullptr)
        for (Tile* covered : RectExtension::GetTiles(*rect, *view.Controller())) holds.push_back(covered->HoldDrop());

    struct Beams : std::vector<Weak<EffectHandler>>
    {
        // This runs however the coroutine ends, so a cancelled level leaves no beams standing. The
        // references are weak because an effect may be gone before.
        ~Beams()
        {
            for (const Weak<EffectHandler>& beam : *this)
                if (beam) beam->DestroyEffect();
        }
    } beams;
    const Vector3 start = source->GetBeamStartPos();
    const ColorIndex color = dynamic_cast<HitSameColorAbility&>(ability).Color();
    const std::string sprite = "color_changer_beam_" + CustomColorIndex::ColorIndexToWord(color);
    // Up to 10 tiles the step is 0.07 seconds; beyond that it shrinks, so 35 tiles get 0.02
    // seconds each.
    const double interval = Extensions::ToMilliseconds(std::min(0.7f / float(affectedTiles.size()), 0.07f)) * 0.001;
    // The end is set before the first beam, so the hit comes about 1.5 seconds after the start for
    // 3 tiles as for 50.
    const double end = clock.Time + 1.5;
    SimpleSound::Play("RainbowAddBlock");
    for (Tile* tile : affectedTiles)
    {
        const Ptr<EffectHandler> beam = ShootBeam("ColorChangerBeam", start, PlaceOf(view, *tile), 0.5f);
        // Without a beam the rest go without one too, but all tiles are still reported below.
        if (!beam) break;
        Ptr(beam->GetNode().GetBelow<Image>())->SetSprite(sprite);
        beams.emplace_back(beam);
        SimpleSound::Play("Rainbow_addSFX", false, 0.02f, 0.6f);
        VibrationHelper::VibrateLevel2();
        co_await clock.Delay(interval, levelToken);
    }
    co_await clock.Delay(end - clock.Time, levelToken);
    holds.clear();
    for (Tile* tile : affectedTiles) onTileComplete(*tile);
}

}
