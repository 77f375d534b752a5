#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

class CameraGlobalSetting;
class Entity;
class Tile;

/// What a controller tells the view of its board. A view that is destroyed gives up what it was showing;
/// the board goes on.
class IGameView
{
public:
    virtual ~IGameView() = default;

    virtual void OnLoadStarted() = 0;
    virtual void OnLoadCompleted() = 0;
    virtual void OnCreateTile(Tile& tile) = 0;
    virtual void OnUpdateTile(Tile& tile) = 0;
    virtual void OnCreateEntity(Tile& tile, Entity& entity) = 0;
    virtual void OnUpdateEntity(Tile& tile, Entity& entity) = 0;
    virtual Task<> OnDestroyEntity(Tile& tile, Entity& entity, bool ignoreEffect) = 0;

    /// The entity on origin covers this tile too.
    virtual void OnAddEntity(Tile& origin, Tile& extra, Entity& entity) = 0;
    virtual void OnUpdateCamera(Ptr<CameraGlobalSetting> cameraGlobalSetting) = 0;
};

/// The editor's board view.
class IEditGameView : public IGameView
{};

}
