/*
 * Declares the controller behind the level editor. GameController does the loading and calls the
 * hooks overridden here, which hand each event on to the view. The controller adds only a
 * description and the link to that view, which it doesn't own.
 */
#pragma once

#include "match3/model/IEditGameController.h"
#include "match3/play/GameController.h"

namespace Gildrake
{

/// The level editor's controller. It plays nothing, and tells the editor's view what changes on the board.
class EditGameController : public GameController, public IEditGameController
{
public:
    EditGameController(IGameInitializer& initializer, Ptr<IEditGameView> view);

    std::optional<std::string> Description() const override { return description; }
    void SetDescription(std::optional<std::string> value) override { description = std::move(value); }
    Ptr<IEditGameView> View() const override { return view; }

    /// The editor's palette.
    const std::vector<Ref<Entity>>& ForPlacementEntities() const;

    virtual void DestroySelf() {}

    void SendCreateEntity(Tile& tile, Entity& entity, bool isLoading, bool ignoreMission) override;
    Task<> SendDestroyEntity(Tile& tile, Entity& removedEntity, bool ignoreMission, bool ignoreEffect, HitType hitType) override;
    void OnChangeEntity(Tile& tile, Entity& entity) override;
    void OnAddEntity(Tile& root, Tile& tile, Entity& entity) override;
    void OnUpdateTile(Tile& tile) override;

protected:
    void OnLoadStarted() override;
    void OnLoadCompleted() override;
    void OnCreateTile(Tile& tile) override;
    // The base demands this hook, but missions are not reported to the editor's view.
    void OnCreateMission(Mission& mission) override {}

private:
    // Defined in the .cpp, so it can be instantiated only there.
    template <class Call> void Tell(Call&& call);

    std::optional<std::string> description;
    // Weak, so that the controller doesn't keep a closed view alive; it must be checked before
    // each use.
    Weak<IEditGameView> view;
};

}
