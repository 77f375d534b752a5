#pragma once

#include "match3/blockers/CapturePiece.h"
#include "match3/blockers/ChangeColorBlockerPiece.h"
#include "match3/blockers/CollectColorPiece.h"
#include "match3/blockers/DestroyWithBlockers.h"
#include "match3/blockers/DirectionClearBlockerPiece.h"
#include "match3/blockers/DurableBlockers.h"
#include "match3/blockers/TimeBombPiece.h"
#include "match3/blockers/TurnChangeBlockers.h"
#include "match3/gimmicks/Locks.h"
#include "match3/gimmicks/ShadesAndPanels.h"
#include "match3/gimmicks/Treasure.h"
#include "match3/play/EditGameController.h"
#include "match3/spare/AbsorbPiece.h"
#include "match3/spare/BlockerSteps.h"
#include "match3/spare/ChameleonPiece.h"
#include "match3/spare/CollectMissionPiece.h"
#include "tests/match3/InstantView.h"
#include "tests/match3/SpecialGame.h"

namespace Gildrake
{

/// The sample game with what blockers make on the board.
class BlockerGame : public SpecialGame
{
public:
    explicit BlockerGame(int colors = 5) : SpecialGame(colors)
    {
        for (const Ref<Entity>& made : std::vector<Ref<Entity>>{New<AbsorbedColorPiece>(), New<GrowPiece>(1, 3), New<NormalShade>(),
                                                                New<Spread>(), New<TreasurePiece>()})
            Add(made);
    }
};

/// A level of which some tiles are put together by hand.
class BlockerLevel : public SampleLevel
{
public:
    using SampleLevel::SampleLevel;
    Ref<PlayGameController> Copy() const override { return New<BlockerLevel>(*this); }

    /// A level that nobody can win.
    void LoadEndless(const std::vector<std::string>& rows)
    {
        auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
        mission->parameter.Goal = 9999;
        Load(rows, 20, {mission});
    }

    /// Puts an entity on a tile as if the level had been loaded with it.
    template <class T> Ref<T> Put(int x, int y, Ref<T> entity)
    {
        Tile& tile = *GetTile(x, y);
        if (IRect* rect = entity->template As<IRect>()) rect->SetPivot(tile);
        if (entity->IsExcludePiece() && tile.Piece()) tile.RemoveEntity(Layer::PIECE);
        tile.AddOrUpdateEntity(entity);
        entity->InitializeAfterCreateEntityInGame(*this, tile);
        entity->InitializeAfterCreateEntity(*this, tile);
        return entity;
    }

    /// Nothing but normal pieces stands there and to the right and above, where a rectangle would reach.
    bool IsFree(int x, int y) const
    {
        return std::ranges::all_of(GetBoard().Area(x, y, 2, 2), [](const Tile* tile)
        { return tile && tile->Entities().size() == 1 && tile->HasEntity(EntityIndex::NORMAL_PIECE); });
    }
    void Hit(int x, int y, HitType type = HitType::ABILITY, Ptr<Ability> ability = {}) { GetTile(x, y)->Hit(*this, type, ability).Start(); }
};

/// An empty board in the level editor.
class EditedLevel : public EditGameController
{
public:
    EditedLevel(IGameInitializer& game, int width, int height) : EditGameController(game, nullptr)
    {
        InitializeBeforeLoad();
        SetWidth(width);
        SetHeight(height);
        for (int i = 0; i < width * height; ++i) GetBoard().Add(CreateTile(i % width, i / width));
        InitializeAfterLoad();
    }

    /// As a drag of the mouse over the tiles does it.
    void Drag(Entity& entity, const std::vector<Coordinate>& over)
    {
        std::vector<Tile*> tiles;
        for (Coordinate at : over) tiles.push_back(GetTile(at.Column, at.Row));
        for (Tile* tile : tiles) entity.Apply(*this, tile);
        entity.DragFinished(*this, tiles);
    }
};

}
