#pragma once

#include "tests/match3/SpecialGame.h"

#include <sstream>

namespace Gildrake
{

/// Pictures of boards as one, line by line.
inline std::vector<std::string> SideBySide(const std::vector<std::string>& pictures)
{
    std::vector<std::string> lines;
    for (const std::string& picture : pictures)
    {
        std::istringstream rows(picture);
        std::string row;
        for (size_t i = 0; std::getline(rows, row); ++i)
        {
            if (i == lines.size()) lines.push_back(row);
            else lines[i] += "  " + row;
        }
    }
    return lines;
}

/// A level that notes every hit. Special pieces are put on it by capital letters.
class SpecialLevel : public SampleLevel
{
public:
    struct NotedHit
    {
        Tile* tile;
        Ref<Ability> ability; // kept, so that no later one takes its place
    };
    std::vector<NotedHit> hits;

    using SampleLevel::SampleLevel;
    Ref<PlayGameController> Copy() const override { return New<SpecialLevel>(*this); }

    void OnHit(Tile& tile, Entity& entity, HitType hitType, Ability* hitAbility) override
    {
        hits.push_back({&tile, Ref(hitAbility)});
        SampleLevel::OnHit(tile, entity, hitType, hitAbility);
    }

    /// Begins a level that cannot be won, and lets it come to rest.
    bool Begin(const std::vector<std::string>& rows)
    {
        auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
        mission->parameter.Goal = 9999;
        Load(rows, 20, {mission});
        StartGame();
        return Settle();
    }

    static Ref<Entity> Piece(char letter, ColorIndex color = ColorIndex(0))
    {
        switch (letter)
        {
        case 'H': return New<LinePiece>(color, LineDirection::HORIZONTAL);
        case 'V': return New<LinePiece>(color, LineDirection::VERTICAL);
        case 'B': return New<BombPiece>(color);
        case 'X': return New<CrossPiece>(color);
        case 'S': return New<ShortCrossPiece>(color);
        case 'F': return New<FlyAwayPiece>(color);
        case 'R': return New<RainbowPiece>();
        default: return New<NormalPiece>(color);
        }
    }
    Tile& Put(int x, int y, char letter, ColorIndex color = ColorIndex(0))
    {
        Tile& tile = *GetTile(x, y);
        tile.AddOrUpdateEntity(Piece(letter, color));
        return tile;
    }

    /// The order in which tiles were hit first, one sign each: 1 to 9, then letters. A dot was not hit.
    std::string HitPicture() const
    {
        static constexpr std::string_view Signs = "123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
        std::vector<const Tile*> order;
        for (const NotedHit& hit : hits)
            if (std::ranges::find(order, hit.tile) == order.end()) order.push_back(hit.tile);
        std::string picture;
        for (int y = Height() - 1; y >= 0; --y)
        {
            for (int x = 0; x < Width(); ++x)
            {
                const auto at = size_t(std::ranges::find(order, GetTile(x, y)) - order.begin());
                picture += at == order.size() ? '.' : Signs[std::min(at, Signs.size() - 1)];
            }
            picture += '\n';
        }
        return picture;
    }
};

}
