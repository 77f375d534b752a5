/*
 * Makes a view for an achieved piece and flies it to its mission, and shows the landing effect at
 * a limited rate. Animate creates the view, hangs it under the camera offset, waits for the view's
 * own flight and then destroys the animator. Without a view it ends early.
 */
#include "game/views/play/CustomMissionAnimator.h"

#include "engine/core/Calls.h"
#include "game/analytics/LogHelper.h"
#include "game/data/SimpleSound.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "game/ui/EffectHandler.h"
#include "match3/play/PlayGameController.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

void CustomMissionAnimator::CreateMissionEntityView(IPlayGameController&, Mission& mission, Ptr<Entity> removedEntity)
{
    Entity* const target = mission.MissionEntity();
    const bool isPlain = target && target->Index() == EntityIndex::NORMAL_PIECE; // one of any colour has no look of its own
    // A mission for a concrete colour shows its own piece. One for any colour, or for something
    // other than a normal piece, shows what was removed.
    const Ref<Entity> shown(isPlain && GildrakeCustomExtension::IsConcreteColor(target->GetColor()) ? target : removedEntity.Get());
    const auto controller = CurrentGameData::PlayController();
    const Ptr<View::EntityView> view = View::ViewFactory::CreateEntityView(controller, nullptr, *shown, DrawMode::MISSION);
    if (!view) return;
    SetEntityView(view, shown);
    view->ResetRenderers(SortingLayer::MissionEffect, "MaskSprite0");
}

Task<> CustomMissionAnimator::Animate(View::PlayGameView& view, Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity,
                                      Vector3 startPosition, Vector3 goalPosition)
{
    // An exception is logged and goes no further; the check for a view below then ends the task.
    try
    {
        CreateMissionEntityView(*view.Controller(), mission, removedEntity);
    }
    catch (const std::exception& failure)
    {
        const auto indexOf = [](const Entity* entity) { return entity ? NameOf(entity->Index()) : ""; };
        LogHelper::SendAssertLog("CustomMissionAnimator.CreateMissionEntityView",
                                 fmt::format("Exception on Create {0} ({1}) / {2}: {3} / {4}", indexOf(mission.MissionEntity()),
                                             indexOf(removedEntity.Get()), ShortName(typeid(failure)), failure.what(), CallStack(failure)));
    }
    if (!HasEntityView()) co_return;
    Node& flying = GetEntityView().Transform();
    flying.SetParent(view.GetCameraOffset(), false);
    // Set after the parent, so that the change of parent can't disturb it.
    flying.SetPosition(startPosition);
    co_await GetEntityView().OnAchieveMission(view, Vector2(goalPosition), tile, removedEntity);
    DestroySelf();
}

void MissionGetEffectHandler::Create(Vector3 position, CacheId cacheId)
{
    constexpr double Pause = 0.3;
    // Starting at -0.3 lets a call at time 0 through. Only shown effects move the time on: of
    // calls at 0, 0.2 and 0.4 the second is dropped, and the third passes because it is measured
    // from 0. Each CacheId needs a slot here.
    static std::array<double, 2> shown{-Pause, -Pause};
    double& last = shown[size_t(cacheId)];
    if (Frame.Time - last < Pause) return;
    last = Frame.Time;
    SimpleSound::Play("mission_get");
    EffectHandler::CreateEffect("MissionGet", position);
}

}
