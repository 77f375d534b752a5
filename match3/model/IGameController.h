#pragma once

#include "match3/model/Board.h"
#include "match3/model/Entity.h"
#include "match3/model/GlobalSetting.h"
#include "match3/model/Tile.h"

namespace Gildrake
{

class SpawnPieceGlobalSetting;

/// The owner of a board, as tiles, entities and settings see it. What lies where it answers itself; the rest is left to the
/// controllers of play and of the editor.
class IGameController : public Object
{
public:
    // ---- the board

    Board& GetBoard() { return board; }
    const Board& GetBoard() const { return board; }
    int Width() const { return board.Width(); }
    int Height() const { return board.Height(); }
    void SetWidth(int width) { board.SetWidth(width); }
    void SetHeight(int height) { board.SetHeight(height); }
    const std::vector<Tile*>& Tiles() const { return board.Tiles(); }

    /// All of these give null off the board. A step by position that has no real direction is a mistake, and said.
    Tile* GetTile(int index) const { return board.GetTile(index); }
    Tile* GetTile(int x, int y) const { return board.GetTile(x, y); }
    Tile* GetTile(int x, int y, Direction direction) const;
    Tile* GetTile(const Tile* tile, Direction direction) const { return tile ? tile->Neighbour(direction) : nullptr; }
    Tile* GetTile(const Tile* tile, Direction direction, int distance) const
    {
        if (!tile || !IsReal(direction)) return nullptr;
        return board.GetTile(Coordinate{tile->X(), tile->Y()} + Coordinate::Step(direction) * distance);
    }
    Tile* GetConveyorTile(const Tile& tile, bool isPrev) const;
    AreaTiles GetRectAreaTiles(int x, int y, int width, int height) const { return board.Area(x, y, width, height); }
    AreaTiles GetRectAreaTiles(const IRect& rect) const { return board.Area(rect.X(), rect.Y(), rect.Width(), rect.Height()); }

    std::vector<Tile*> GetDropDirectionTiles(const Tile& tile) const { return board.GetDropDirectionTiles(tile); }
    std::vector<Tile*> GetRiseDirectionTiles(const Tile& tile) const { return board.GetRiseDirectionTiles(tile); }
    NeighbourTiles GetDropDirectionTilesExceptPortal(const Tile& tile) const { return board.GetDropDirectionTilesExceptPortal(tile); }
    NeighbourTiles GetRiseDirectionTilesExceptPortal(const Tile& tile) const { return board.GetRiseDirectionTilesExceptPortal(tile); }
    std::vector<Tile*> GetDropDirectionTilesInARow(const Tile& tile) const { return tile.DropDirectionTilesInARow(); }

    // ---- the level

    virtual IGameInitializer& Initializer() const = 0;
    virtual std::optional<std::string> Author() const = 0;
    virtual void SetAuthor(std::optional<std::string> author) = 0;
    virtual const std::vector<Ref<Mission>>& Missions() const = 0;
    virtual void SetMissions(std::vector<Ref<Mission>> missions) = 0;
    virtual const std::vector<Ref<GlobalSetting>>& GlobalSettings() const = 0;

    virtual int GetAllowedMove() const = 0;
    virtual void SetAllowedMove(int value) = 0;
    virtual void AddAllowedMove(int move) = 0;
    virtual void OnChangeAllowedMove(int newAllowedMove) = 0;
    virtual int InitialAllowedMove() const = 0;
    virtual void SetInitialAllowedMove(int value) = 0;

    virtual void InitializeBeforeLoad() = 0; // then the level's file is read,
    virtual void InitializeAfterLoad() = 0; // and everything is set up for one another

    /// A new tile for the board; the caller adds it.
    virtual Ref<Tile> CreateTile(int x, int y) = 0;

    /// A new entity, not placed yet; null for a kind that the game does not have.
    virtual Ref<Entity> CreateEntity(EntityIndex index) = 0;
    template <class T> Ref<T> CreateEntity(EntityIndex index) { return Ref<T>(Expect<T>(CreateEntity(index).Get())); }

    /// The first setting of this kind, or null.
    GlobalSetting* GetGlobalSetting(GlobalSettingIndex index) const;
    template <class T> T* GetGlobalSetting(GlobalSettingIndex index) const { return Expect<T>(GetGlobalSetting(index)); }

    /// The rule by which creators make such an entity, or null.
    virtual SpawnPieceGlobalSetting* GetSpawnPieceGlobalSetting(const Entity& creatorDetailEntity) const = 0;

    /// An entity that covers several tiles counts once.
    virtual int GetEntityCount(EntityIndex entityIndex) const = 0;
    virtual int GetEntityCount(const Entity& entity) const = 0; // of the same kind and display type
    virtual int GetEntityCountOfMission(const Entity& missionEntity) const = 0;

    // ---- reports

    virtual void SendCreateEntity(Tile& tile, Entity& entity, bool isLoading, bool ignoreMission) = 0;
    virtual Task<> SendDestroyEntity(Tile& tile, Entity& removedEntity, bool ignoreMission, bool ignoreEffect, HitType hitType) = 0;
    virtual void OnChangeEntity(Tile& tile, Entity& entity) = 0; // its look or state
    virtual void OnAddEntity(Tile& root, Tile& tile, Entity& entity) = 0; // the entity on root covers this tile too
    virtual void OnUpdateTile(Tile& tile) = 0;

protected:
    IGameController() = default;
    IGameController(const IGameController& other) : Object(other) {} // a copy's board comes by Board::CopyFrom

    Board board;

private:
    /// Null, and a warning, when what was found is of another class.
    template <class T, class Found> static T* Expect(Found* found)
    {
        T* const expected = CachedCast<T>(found);
        if (found && !expected) WarnOfClass(*found, typeid(T));
        return expected;
    }
    static void WarnOfClass(const Object& found, const std::type_info& expected);
};

}
