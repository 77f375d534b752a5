/*
 * Decides which tiles a rainbow merged with a special piece touches, and in which colour. The two
 * list methods split one snapshot by HasConvertTargetEntity, while EnumerateAffectedTiles puts the
 * same question to tiles of a moving board. The question is virtual, so an override changes the
 * lists, the search and the count for the most frequent colour together.
 */
#include "match3/abilities/RainbowConvertStrategy.h"

#include "match3/abilities/Rainbow.h"

using namespace Engine;

namespace Gildrake
{

bool DefaultRainbowConvertStrategy::HasConvertTargetEntity(const Tile& tile) const
{
    return tile.HasEntity(EntityIndex::NORMAL_PIECE) || tile.HasEntity(EntityIndex::CHAMELEON_PIECE);
}

std::vector<Tile*> DefaultRainbowConvertStrategy::GetAffectedTilesForConvert(const IPlayGameController& controller, ColorIndex color) const
{
    std::vector<Tile*> tiles = Rainbow::TilesOfColor(controller, color);
    std::erase_if(tiles, [&](const Tile* tile) { return tile->FlyAwayCount() > 0 || !HasConvertTargetEntity(*tile); });
    return tiles;
}

std::vector<Tile*> DefaultRainbowConvertStrategy::GetAffectedTilesForHit(const IPlayGameController& controller, ColorIndex color) const
{
    std::vector<Tile*> tiles = Rainbow::TilesOfColor(controller, color);
    // The same filter with its last test turned round, so no tile is in both lists. A tile with a
    // fly-away under way is in neither.
    std::erase_if(tiles, [&](const Tile* tile) { return tile->FlyAwayCount() > 0 || HasConvertTargetEntity(*tile); });
    return tiles;
}

ColorIndex DefaultRainbowConvertStrategy::PickColor(IPlayGameController& controller, const std::vector<ColorIndex>& excludeColors) const
{
    return controller.CalculateRandomColor(excludeColors);
}

// The colour plays no part in this answer; the search tests it afterwards.
bool DefaultRainbowConvertStrategy::CanAffectTile(const Tile& tile, ColorIndex searchColor) const { return Rainbow::CanClaim(tile); }

Generator<RainbowTarget> DefaultRainbowConvertStrategy::EnumerateAffectedTiles(IPlayGameController& controller, Entity& convertPiece,
                                                                               ColorIndex searchColor) const
{
    // Only the kind is kept, so convertPiece may be gone by the time the search goes on.
    const EntityIndex kind = convertPiece.Index();
    // Captured by value, because the generator calls it after this method has returned. The
    // strategy itself must outlive the search.
    auto find = [this, kind, searchColor](Tile& tile) -> std::optional<RainbowTarget>
    {
        if (!CanAffectTile(tile, searchColor)) return {};
        const bool hasColor = Rainbow::HasColor(tile, searchColor);
        if (HasConvertTargetEntity(tile)) return hasColor ? std::optional(RainbowTarget{&tile, true}) : std::nullopt;
        // Piece() is used unchecked because CanClaim has ruled out an empty tile; an override of
        // CanAffectTile has to do so too. For a merged bomb and colour 3, bombs of colour 3 or
        // NO_COLOR are taken, a bomb of colour 1 is not.
        const bool isOfKind = tile.Piece()->Index() == kind && (hasColor || Rainbow::HasColor(tile, ColorIndex::NO_COLOR));
        return isOfKind ? std::optional(RainbowTarget{&tile, false}) : std::nullopt;
    };
    return Rainbow::Search(controller, searchColor, find);
}

ColorIndex PickMostColorRainbowConvertStrategy::PickColor(IPlayGameController& controller,
                                                          const std::vector<ColorIndex>& excludeColors) const
{
    std::vector<std::pair<ColorIndex, int>> counts; // in the order in which the colours come
    for (const Tile* tile : controller.PlayingTiles())
    {
        if (!HasConvertTargetEntity(*tile) || tile->PreventMatch() || !tile->Piece()->As<IColor>()) continue;
        const ColorIndex color = tile->Piece()->GetColor();
        if (color == ColorIndex::NONE || color == ColorIndex::NO_COLOR || std::ranges::count(excludeColors, color)) continue;
        auto known = std::ranges::find(counts, color, &std::pair<ColorIndex, int>::first);
        if (known == counts.end()) counts.emplace_back(color, 1);
        else ++known->second;
    }
    // Reached too when the exclusions cover every colour that was found.
    if (counts.empty()) return DefaultRainbowConvertStrategy::PickColor(controller, excludeColors);
    // max_element keeps the first of equals: counts of 5 for colour 2, 7 for colour 4 and 7 for
    // colour 1 give colour 4.
    return std::ranges::max_element(counts, {}, &std::pair<ColorIndex, int>::second)->first;
}

}
