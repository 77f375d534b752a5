#include "engine/core/Random.h"
#include "game/boosters/characters/CharacterAnimationHandler.h"
#include "game/data/SimpleSound.h"
#include "game/levels/CurrentGameData.h"
#include "game/modes/minigame/MiniGameController.h"
#include "game/modes/minigame/MiniGameView.h"
#include "game/ui/EffectHandler.h"
#include "game/views/pieces/CustomEntityView.h"
#include "match3/view/ViewFactory.h"

using namespace Engine;

/// The first game: a friend runs from a fork, which comes closer with the time. Each part ends at a wall that he crashes through.
class MiniGameRoad final : public MiniGameScenery
{
    DESCRIBE(MiniGameRoad, MiniGameScenery, fork, runner, friendOf, wall, road, farewell)

public:
    void Begin(const MiniGameController&) override
    {
        farewell->SetActive(false);
        GetNode().SetActive(true);
        SetOut().Start();
    }
    void OnTime(double share) override { MoveForkTo(ForkEnd + float(std::clamp(share, 0.0, 1.0)) * (ForkStart - ForkEnd)); }

    Task<> LeavePart() override
    {
        co_await CrashWall();
        SetOut().Start(); // while the board moves
    }
    Task<> End(bool isWin) override
    {
        if (!isWin)
        {
            friendOf->SetTrigger("fail");
            MoveLocalTo(*fork, Vector3(RunnerEnd - 90, fork->LocalPosition().y, 0), 0.35f).SetEase(EaseKind::OutBack);
            co_return co_await Frame.Delay(1.2, WhileInUse());
        }
        co_await CrashWall();
        SimpleSound::Play("mini game_exit");
        farewell->SetActive(true);
        friendOf->SetTrigger("clear");
        MoveLocalTo(*fork, Vector3(ForkGone, fork->LocalPosition().y, 0), 1);
        SimpleSound::Play("Yellow_Clear");
        SimpleSound::Play("Dailyevent_baby");
        co_await Frame.Delay(2.2, WhileInUse());
    }

private:
    static constexpr float ForkStart = -500, ForkEnd = -150, ForkGone = -1000, RunnerStart = -200, RunnerEnd = 100;

    void MoveForkTo(float x) { fork->SetLocalPosition({x, fork->LocalPosition().y, 0}); }

    /// From the left end of the road to the wall that has been put up anew.
    Task<> SetOut()
    {
        wall->SetActive(true);
        friendOf->SetTrigger("special");
        runner->SetLocalPosition({RunnerStart, runner->LocalPosition().y, 0});
        run = MoveLocalTo(*runner, Vector3(RunnerEnd, runner->LocalPosition().y, 0), 1.5f).SetEase(EaseKind::OutQuad);
        co_await Frame.Delay(1.5, WhileInUse());
        friendOf->SetTrigger("idle");
    }
    Task<> CrashWall()
    {
        run.Stop();
        run = MoveLocalTo(*runner, Vector3(wall->LocalPosition().x, runner->LocalPosition().y, 0), 0.2f).SetEase(EaseKind::InQuad);
        co_await Frame.Delay(0.2, WhileInUse());
        EffectHandler::CreateEffect("CrashMiniGameWall", wall->Position());
        wall->SetActive(false);
        co_await Frame.Delay(0.2, WhileInUse());
    }

    Weak<Node> fork, runner, wall, road, farewell;
    Weak<Animation> friendOf;
    AnimationSlot run;
};
REGISTER(MiniGameRoad)

/// A glass that fills with small pieces from below, and gets its cap when its goal is reached.
class MiniGameBottle final : public Component
{
    DESCRIBE(MiniGameBottle, Component, heap, cap, neck, friendOf)

public:
    void Begin(const Gildrake::IPlayGameController& game, Gildrake::Mission& goal)
    {
        wanted = Ref(goal.MissionEntity());
        count = 0;
        most = std::max(goal.GetRemainCount(game), 1);
        cap->SetScale(0);
        const Ptr<Gildrake::View::EntityView> icon = Gildrake::View::ViewFactory::CreateEntityView(
            const_cast<Gildrake::IPlayGameController&>(game), nullptr, *goal.MissionEntity(), Gildrake::DrawMode::MISSION_FOR_PLACEMENT);
        auto* own = dynamic_cast<Custom::CustomEntityView*>(icon.Get());
        const Ref<Sprite> look = own ? own->RepresentativeSprite() : nullptr;
        if (icon) icon->DestroySelf();
        for (const Ref<Node>& slot : heap->Children())
        {
            slot->SetScale(0);
            if (auto* image = slot->Get<Image>()) image->SetSprite(look);
        }
    }
    void Add()
    {
        count = std::min(count + 1, most);
        SimpleSound::Play("rappingCandy_earn");
        if (!friendOf->IsCharacterAnimating()) friendOf->SetAnimation(CharacterAnimationHandler::AnimationType::Special);
        CreateAndFallItem().Start();
        const auto slots = heap->Children();
        const size_t shown = size_t(float(count) / float(most) * float(slots.size()));
        for (size_t i = 0; i < shown; ++i)
            if (slots[i]->Scale().x == 0) PopIn(*slots[i]);
        if (count == most) Close();
    }
    CharacterAnimationHandler& Friend() const { return *friendOf; }

private:
    /// What has arrived drops in through the neck, and lies on the heap a moment later.
    Task<> CreateAndFallItem()
    {
        const Cancellation::Token token = WhileInUse();
        co_await Frame.Delay(Random::Range(0.f, 0.33f), token);
        const auto game = Custom::CurrentGameData::PlayController();
        if (token.IsCancelled() || !game) co_return;
        const Ptr<Gildrake::View::EntityView> made =
            Gildrake::View::ViewFactory::CreateEntityView(game, nullptr, *wanted, Gildrake::DrawMode::MISSION);
        if (!made) co_return;
        const Gildrake::View::PassingView piece(made, wanted);
        made.As<Custom::CustomEntityView>()->ResetRenderers(SortingLayer::GameEffect, "MaskSprite0", 101);
        Node& node = piece->Transform();
        node.SetParent(*neck, false);
        node.SetLocalPosition({Random::Range(-20.f, 20.f), Random::Range(-5.f, 5.f), 0});
        node.SetScale(0);
        co_await ScaleTo(node, 0.5f, 0.3f).SetEase(Ease(EaseKind::OutBack, 2)).Ended(token);
        if (token.IsCancelled()) co_return;
        ScaleTo(node, 0, 0.5f).SetEase(EaseKind::InQuad);
        co_await MoveLocalTo(node, node.LocalPosition() - Vector3(0, 40, 0), 0.4f).SetEase(EaseKind::InSine).Ended(token);
    }

    static void PopIn(Node& slot)
    {
        slot.SetAngle(float(Random::Range(-45, 45)));
        slot.SetScale(0.01f);
        ScaleTo(slot, 1, 0.2f).SetEase(Ease(EaseKind::OutBack, 2)).SetDelay(Random::Range(0.25f, 0.5f));
    }
    void Close()
    {
        cap->SetLocalPosition({0, 40, 0});
        Sequence::Make()
            .Append(ScaleTo(*cap, 1, 0.3f).SetEase(Ease(EaseKind::OutBack, 3)))
            .Append(MoveLocalTo(*cap, {0, 45, 0}, 0.2f).SetEase(EaseKind::OutQuad))
            .Append(MoveLocalTo(*cap, {}, 0.4f).SetEase(EaseKind::OutBounce))
            .CallAt(0.8f, [] { SimpleSound::Play("puddingBox", false, 0.05f, 2); }) // it lands
            .SetTarget(*cap);
    }

    Weak<Node> heap, cap, neck;
    Ref<Gildrake::Entity> wanted;
    Weak<CharacterAnimationHandler> friendOf;
    int count = 0, most = 1;
};
REGISTER(MiniGameBottle)

/// The second game: a bottle for each goal, and a friend beside it.
class MiniGameBottles final : public MiniGameScenery
{
    DESCRIBE(MiniGameBottles, MiniGameScenery, left, right, hurry)

public:
    void Begin(const MiniGameController& game) override
    {
        hurry->SetActive(false);
        if (game.Missions().size() > 0) left->Begin(game, *game.Missions()[0]);
        if (game.Missions().size() > 1) right->Begin(game, *game.Missions()[1]);
    }
    void OnGoalCounted(const MiniGameController& game, const Gildrake::Mission& goal) override
    {
        (game.Missions().front().Get() == &goal ? left : right)->Add();
    }
    void OnHurry() override
    {
        hurry->SetActive(true);
        for (const auto& bottle : {left, right}) bottle->Friend().SetAnimation(CharacterAnimationHandler::AnimationType::Last5Move);
    }
    Task<> End(bool isWin) override
    {
        using enum CharacterAnimationHandler::AnimationType;
        hurry->SetActive(false);
        SimpleSound::Play(isWin ? "baby_yeah" : "baby_uh_oh");
        for (const auto& bottle : {left, right})
            if (isWin) bottle->Friend().SetAnimationRepeatedly(Special, false);
            else bottle->Friend().SetAnimation(Fail);
        co_await Frame.Delay(1.75, WhileInUse());
        if (left) left->Friend().StopRepeat();
        if (right) right->Friend().StopRepeat();
    }

private:
    Weak<MiniGameBottle> left, right;
    Weak<Node> hurry;
};
REGISTER(MiniGameBottles)
