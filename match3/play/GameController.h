#pragma once

#include "match3/model/IGameController.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/Mission.h"

namespace Gildrake
{

/// Owns one level: its board, missions, settings and moves, and knows in which order a freshly read level is set up.
/// It decides nothing about play; the controllers of play and of the editor do.
class GameController : public virtual IGameController
{
public:
    IGameInitializer& Initializer() const override { return *initializer; }
    std::optional<std::string> Author() const override { return author; }
    void SetAuthor(std::optional<std::string> value) override { author = std::move(value); }
    const std::vector<Ref<Mission>>& Missions() const override { return missions; }
    void SetMissions(std::vector<Ref<Mission>> value) override { missions = std::move(value); }
    const std::vector<Ref<GlobalSetting>>& GlobalSettings() const override { return globalSettings; }
    void SetGlobalSettings(std::vector<Ref<GlobalSetting>> value) { globalSettings = std::move(value); }

    int GetAllowedMove() const override { return allowedMove; }
    void SetAllowedMove(int value) override;
    void AddAllowedMove(int addValue) override;
    void OnChangeAllowedMove(int newAllowedMove) override {}
    int InitialAllowedMove() const override { return initialAllowedMove; }
    void SetInitialAllowedMove(int value) override { initialAllowedMove = value; }

    void InitializeBeforeLoad() override;
    void InitializeAfterLoad() override;

    Ref<Tile> CreateTile(int x, int y) override;
    using IGameController::CreateEntity;
    Ref<Entity> CreateEntity(EntityIndex index) override;
    SpawnPieceGlobalSetting* GetSpawnPieceGlobalSetting(const Entity& creatorDetailEntity) const override;

    int GetEntityCount(EntityIndex entityIndex) const override;
    int GetEntityCount(const Entity& entity) const override;
    int GetEntityCountOfMission(const Entity& missionEntity) const override;
    std::vector<Tile*> GetTilesByEntityIndex(EntityIndex entityIndex) const;

protected:
    explicit GameController(IGameInitializer& initializer) : initializer(&initializer) {}

    /// The copy has missions and settings of its own; its board comes by Board::CopyFrom.
    GameController(const GameController& other);

    // The steps of InitializeAfterLoad, in this order. One that fails is logged, and the next ones run; so do the
    // next entities, missions and settings within a step: a broken one must not cost the player the rest of his board.
    virtual void OnLoadStarted() = 0;
    virtual void InitializeAfterLoadTiles();
    virtual void InitializeAfterCreateEntity();
    virtual void InitializeAfterLoadMissions();
    virtual void InitializeAfterLoadGlobalSettings();
    virtual void OnLoadCompleted() = 0;

    virtual void OnCreateTile(Tile& tile) = 0;
    virtual void OnCreateMission(Mission& mission) = 0;

    /// A copy of the same class.
    template <class T> static Ref<T> CopyOf(const T& original)
    {
        Ref<T> copy = original.Clone();
        const T& copied = *copy;
        if (typeid(copied) != typeid(original)) throw std::logic_error(fmt::format("{} has no Clone of its own", typeid(original).name()));
        return copy;
    }

    int allowedMove = 0;

private:
    void InitializeGlobalSettings();

    Ref<IGameInitializer> initializer;
    std::optional<std::string> author;
    int initialAllowedMove = 0;
    std::vector<Ref<Mission>> missions;
    std::vector<Ref<GlobalSetting>> globalSettings;
};

}
