#pragma once

#include "game/Prelude.h"
#include "match3/model/IGameController.h"
#include "match3/view/MissionView.h"

namespace Custom
{

/// Makes the views of a level's missions. What cannot be made is null, and reported.
class CustomViewFactory
{
public:
    /// For the head of the play page and for popups. T is the class of the view on that template.
    template <class T = View::MissionView>
    static Ptr<T> CreateMissionViewForUI(Ptr<IGameController> controller, Mission& mission, Node& parent, std::string_view templateName)
    {
        return dynamic_cast<T*>(CreateForUI(controller, mission, parent, templateName).Get());
    }
    static Ptr<View::MissionView> CreateMissionView(Ptr<IGameController> controller, Mission& mission, Node& parent,
                                                    std::string_view templateName);

    /// The icon of an entity. It comes from no pool: end it with DestroyWithoutPooling.
    static Ptr<View::EntityView> CreateMissionPlacementEntityView(Ptr<Tile> tile, Entity& entity);

    /// All that are seen there go back to their pools.
    static void ResetMissionsParent(const Node& missionsParent);

private:
    static Ptr<View::MissionView> CreateForUI(Ptr<IGameController> controller, Mission& mission, Node& parent,
                                              std::string_view templateName);
};

}
