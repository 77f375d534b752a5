#pragma once

#include "match3/view/EntityView.h"

namespace Gildrake::View
{

class MissionView;

/// Makes views from their pools. What cannot be made is null, and the log says why.
class ViewFactory
{
public:
    /// The view watches the entity: for one that stands on no tile the caller keeps it.
    static Ptr<EntityView> CreateEntityView(Ptr<IGameController> controller, Ptr<Tile> tile, Entity& entity, DrawMode mode = DrawMode::GAME,
                                            Layer visibleMaxLayer = Layer::END);
    static Ptr<MissionView> CreateMissionView(Ptr<IGameController> controller, Mission& mission, Node& parent);
};

}
