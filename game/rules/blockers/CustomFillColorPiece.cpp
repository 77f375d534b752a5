/*
 * Counts durability down as the jar fills, then recolours the pieces of one other colour to its
 * own. CheckHit takes the hits, and SpreadEntities picks the target through GetTargetColor, locks
 * the tiles, shows the throw and runs the colour change. With a view the spread is left to a later
 * call; without one it starts at the last hit. The flag hasSpread lets these ways in meet without
 * a second spread.
 */
#include "game/rules/blockers/CustomFillColorPiece.h"

#include "game/data/SimpleSound.h"
#include "game/rules/abilities/CustomChangeColorAbility.h"
#include "game/rules/board/BoardViewRoles.h"
#include "game/rules/definition/BlockerKind.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/matching/ColorCalculator.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

CustomFillColorPiece::CustomFillColorPiece(ColorIndex color, RectType rectType, ColorFindType colorFindType)
    : Durable(EntityIndex::FILL_COLOR_PIECE, Layer::PIECE)
{
    SetDisplayType(int(colorFindType));
    parameter.color = color;
    // The size must be set before the durability, which is width times height: 9 hits for R3X3 and
    // 4 for R2X2.
    parameter.width = parameter.height = rectType == RectType::R3X3 ? 3 : 2;
    parameter.durability = MaxDurability();
}

void CustomFillColorPiece::OnCreateAfterLoad(IGameController& controller, Tile& tile)
{
    auto* played = dynamic_cast<IPlayGameController*>(&controller);
    if (played && Color() == ColorIndex::RANDOM) SetColor(ColorCalculator::CalculateRandomColor(*played));
}

bool CustomFillColorPiece::AcceptsSplash(const IncomingHit& splash) const
{
    // The colour is read from the tile the splash came from. A tile with nothing coloured on it
    // does not fill the jar.
    const IColor* cause = splash.caller->GetEntity<IColor>();
    return cause && cause->Color() == Color();
}

HitResult CustomFillColorPiece::CheckHit(const IncomingHit& hit)
{
    // A full jar can still be standing while its spread is shown, so further hits are turned away.
    if (Durability() < 1) return HitResult::NONE;
    CheckMultiHitByAbility(hit.controller, hit.ability);
    const HitResult result = WearDown();
    if (!result.Destroyed) return result;

    if (!hit.controller.View()) SpreadEntities(hit.controller).Start();
    hit.parentTile.OnEntityChanged();
    return result;
}

bool CustomFillColorPiece::IsValidTile(const Tile& tile, ColorIndex targetColor)
{
    const auto* piece = tile.Piece() ? tile.Piece()->As<NormalPiece>() : nullptr;
    return piece && piece->Color() == targetColor;
}

// Counts the playable pieces by colour, leaving out the jar's own colour, hidden tiles and tiles
// that an ability has locked. If no other colour is left, the jar's own is returned.
ColorIndex CustomFillColorPiece::GetTargetColor(ColorFindType colorFindType, ColorIndex thisColor, const IPlayGameController& controller)
{
    struct Pieces
    {
        ColorIndex color;
        int count;
    };
    std::vector<Pieces> groups; // in the order in which they are met, which decides ties
    for (const Tile* tile : controller.PlayingTiles())
    {
        const ColorIndex color = tile->GetColor();
        if (!tile->Visible() || tile->IsLocked(LockType::Ability) || color == thisColor || !IsValidTile(*tile, color)) continue;
        if (const auto group = std::ranges::find(groups, color, &Pieces::color); group != groups.end()) ++group->count;
        else groups.push_back({color, 1});
    }
    if (groups.empty()) return thisColor;
    if (colorFindType == ColorFindType::MostColor) return std::ranges::max_element(groups, {}, &Pieces::count)->color;

    // Fewer than three are hardly worth the jam.
    return std::ranges::min_element(groups, {}, [](const Pieces& group) { return std::pair(group.count < 3, group.count); })->color;
}

Task<> CustomFillColorPiece::SpreadEntities(IPlayGameController& controller)
{
    // The durability is tested first, so a call on a jar that is not full returns without using up
    // its one spread.
    if (Durability() >= 1 || std::exchange(hasSpread, true)) co_return;

    const ColorIndex targetColor = GetTargetColor(PieceColorFindType(), Color(), controller);
    const auto isTarget = [targetColor](const Tile& tile) { return IsValidTile(tile, targetColor); };
    const auto change = New<CustomChangeColorAbility>(Color(), isTarget);
    Tile* parentTile = controller.GetTile(X(), Y());
    if (!controller.View())
    {
        Q7NLogger::Log("CustomFillColorPiece.SpreadEntities : Controller.View is null");
        change->Run(controller, {parentTile}).Start();
        co_return;
    }

    std::vector<Tile*> targets;
    // The holds last until this coroutine ends. They keep the targets locked while the jam flies,
    // and another jar choosing its colour meanwhile does not count those tiles.
    std::vector<TileHold> holds;
    for (Tile* tile : controller.PlayingTiles())
        if (isTarget(*tile))
        {
            targets.push_back(tile);
            holds.push_back(tile->Hold(LockType::Ability));
        }
    std::vector<Ref<Node>> balls;
    const auto show = controller.View().As<IPieceShow>();
    if (show) balls = co_await show->ThrowJam(*parentTile, targets, Color());
    // The level may have been cancelled during the throw; then no colours are changed.
    if (controller.CancellationToken().IsCancelled()) co_return;

    SimpleSound::Play("jam_spread");
    co_await change->Run(controller, {parentTile});
    if (show) co_await show->SplashJam(std::move(balls), Color());
}

// The numbers are ColorFindType values: "jam" takes the least common colour, "greedy-jam" the most
// common.
static const ListEntry jam(BlockerKind::All, EntityIndex::FILL_COLOR_PIECE, []
{
    return BlockerKind{.words = {{"jam", 1}, {"greedy-jam", 0}},
                       .prototype = New<CustomFillColorPiece>(ColorIndex::RANDOM, CustomFillColorPiece::RectType::R2X2,
                                                              CustomFillColorPiece::ColorFindType::LeastColor),
                       .worthToRockets = FlyawayPriorityGroup::ColorBlocker};
});

}
