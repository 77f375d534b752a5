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

/// The first game: a friend runs from a fork, which comes closer with the time. Each part ends at a wall that he crashes through, and
/// the road at a hill where his friends wait.
class MiniGameRoad final : public MiniGameScenery
{
    DESCRIBE(MiniGameRoad, MiniGameScenery, fork, runner, friendOf, wall, road, hill, waiting, leaving)

public:
    void Begin(const MiniGameController&) override
    {
        GetNode().SetActive(true);
        hill->SetActive(false);
        PutAt(*road, 0);
        for (const Weak<Node>& node : leaving) PutAt(*node, 0);
        PutAt(*fork, ForkStart);
        PutAt(*runner, RunnerStart);
        RunToWall();
    }
    void OnTime(double share) override
    {
        if (!forkMove.IsRunning()) PutAt(*fork, ForkEnd + float(std::clamp(share, 0.0, 1.0)) * (ForkStart - ForkEnd));
    }

    /// While the board moves, the road brings both back to its beginning.
    Task<> LeavePart() override
    {
        co_await CrashWall();
        friendOf->SetTrigger("special");
        forkMove = Slide(*fork, ForkStart, 1);
        run = Slide(*runner, RunnerStart, 1).OnComplete([this] { RunToWall(); });
    }
    Task<> End(bool isWin) override
    {
        if (isWin) co_return co_await RunToFriends();
        friendOf->SetTrigger("fail");
        forkMove = Slide(*fork, RunnerEnd - 90, 0.35f).SetEase(EaseKind::OutBack);
        co_await Frame.Delay(1.2, WhileInUse());
    }

private:
    static constexpr float ForkStart = -500, ForkEnd = -150, ForkGone = -1000, RunnerStart = -200, RunnerEnd = 100;

    static void PutAt(Node& node, float x) { node.SetLocalPosition({x, node.LocalPosition().y, 0}); }
    static Tween& Slide(Node& node, float x, float seconds) { return MoveLocalTo(node, {x, node.LocalPosition().y, 0}, seconds); }

    void RunToWall()
    {
        wall->SetActive(true);
        friendOf->SetTrigger("special");
        run = Slide(*runner, RunnerEnd, 1.5f).SetEase(EaseKind::OutQuad).OnComplete([this] { friendOf->SetTrigger("idle"); });
    }
    Task<> CrashWall()
    {
        run = Slide(*runner, wall->LocalPosition().x, 0.2f).SetEase(EaseKind::InQuad);
        co_await Frame.Delay(0.2, WhileInUse());
        EffectHandler::CreateEffect("CrashMiniGameWall", wall->Position());
        wall->SetActive(false);
        co_await Frame.Delay(0.2, WhileInUse());
    }

    /// Board and road stay behind, and the hill comes into sight.
    Task<> RunToFriends()
    {
        const Cancellation::Token token = WhileInUse();
        co_await CrashWall();
        if (token.IsCancelled()) co_return;
        SimpleSound::Play("mini game_exit");
        friendOf->SetTrigger("clearHelp");
        const float width = GetNode().Parent()->Size().x;
        forkMove = Slide(*fork, std::min(ForkGone, -width), 2);
        run = Slide(*runner, RunnerEnd, 2);
        Slide(*road, -(road->Size().x + width) / 2, 2).SetEase(EaseKind::OutQuad);
        for (const Weak<Node>& node : leaving) Slide(*node, -width - 240, 2).SetEase(EaseKind::OutQuad);
        PutAt(*hill, width + 240);
        hill->SetActive(true);
        Slide(*hill, 0, 2).SetEase(EaseKind::OutQuad);
        Jump().Start();
        co_await Frame.Delay(2, token);
        if (token.IsCancelled()) co_return;
        friendOf->SetTrigger("clear");
        SimpleSound::Play("Yellow_Clear");
        SimpleSound::Play("Dailyevent_baby");
        co_await Frame.Delay(1.2, token);
    }
    Task<> Jump() // one after the other
    {
        const Cancellation::Token token = WhileInUse();
        for (size_t i = 0; i < waiting.size() && !token.IsCancelled(); ++i)
        {
            waiting[i]->SetTrigger("clearHelp");
            co_await Frame.Delay(0.1, token);
        }
    }

    Weak<Node> fork, runner, wall, road, hill;
    Weak<Animation> friendOf;
    std::vector<Weak<Animation>> waiting;
    std::vector<Weak<Node>> leaving;
    AnimationSlot run, forkMove;
};
REGISTER(MiniGameRoad)

/// A glass that fills with small pieces from below, and gets its cap when its goal is reached.
class MiniGameBottle final : public Component
{
    DESCRIBE(MiniGameBottle, Component, heap, cap, neck, friendOf)

public:
    void Begin(const Gildrake::IPlayGameController& game, Gildrake::Mission& goal)
    {
        filledBy = Ref(&goal);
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
    bool IsFilledBy(const Gildrake::Mission& goal) const { return filledBy.Get() == &goal; }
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
    Ref<Gildrake::Mission> filledBy;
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
    void OnGoalCounted(const Gildrake::Mission& goal) override { (left->IsFilledBy(goal) ? left : right)->Add(); }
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
