#include "game/views/pieces/GildrakeViewExtension.h"

#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/SimpleSound.h"
#include "game/ui/EffectHandler.h"
#include "game/views/pieces/GameParametersManager.h"
#include "game/views/pieces/MatchableView.h"
#include "game/views/play/CustomMissionAnimator.h"
#include "match3/model/IPlayGameController.h"
#include "match3/view/PlayGameView.h"
#include "match3/view/ViewFactory.h"

namespace Custom
{

bool GildrakeViewExtension::CanShowCharacterBoosterGain(Ptr<PlayGameView> view, const Entity& entity)
{
    return view && CharacterBoosterHelper::IsBoosterMission(entity);
}

Task<> GildrakeViewExtension::AnimateCharacterBooster(Ptr<IGameView> view, Ref<Entity> entity, Ref<Node> from, int msDelay)
{
    const Ptr<PlayGameView> playView = dynamic_cast<PlayGameView*>(view.Get());
    if (!CanShowCharacterBoosterGain(playView, *entity)) co_return;
    const Ref<IPlayGameController> controller(playView->Controller());
    if (msDelay > 0) co_await Frame.Delay(msDelay * 0.001, controller->CancellationToken());
    AnimateGainCharacterBooster(controller, entity, from).Start();
    co_await Frame.Delay(GameParameters().AfterMatchSeconds());
}

Task<> GildrakeViewExtension::AnimateGainCharacterBooster(Ref<IPlayGameController> controller, Ref<Entity> entity, Ref<Node> from)
{
    const Ptr<Node> goal = CharacterBoosterHelper::GetMissionGoalTransform();
    if (!goal) co_return;
    const Vector3 goalPosition(Vector2(goal->Position()));
    const Ptr<View::EntityView> made =
        View::ViewFactory::CreateEntityView(controller, nullptr, *entity, DrawMode::MISSION, entity->GetLayer());
    if (!Assertion::Check(bool(made), "clonedView != null in AnimateGainCharacterBooster")) co_return CharacterBoosterHelper::UpdateView();
    const View::PassingView flying(made, entity);
    Node& copy = flying->GetNode();
    copy.SetParent(from->Parent(), false); // the piece itself has no size any more
    copy.SetLocalPosition(from->LocalPosition());
    copy.SetScale(1);
    copy.SetParent(goal, true);
    co_await EntityViewMoveAnimator::MoveWithScaleDown(goalPosition, copy, 1, EaseKind::InBack);
    CharacterBoosterHelper::UpdateView();
    MissionGetEffectHandler::Create(goalPosition, MissionGetEffectHandler::CacheId::CharacterBooster);
    SimpleSound::Play("earn_block");
}

}
