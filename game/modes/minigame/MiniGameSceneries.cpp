/*
 * Plays what happens around the board of the two mini games, in two sceneries that react to calls
 * on the MiniGameScenery interface. In the road scenery the share of time left places the fork,
 * the end of a part starts a crash and a slide to the next wall, and the result picks one of two
 * closing scenes. In the bottle scenery each goal is bound to one bottle, and each piece that
 * arrives fills it further until the last one closes it. Begin sets every moving node back to its
 * start, so the same scenery can serve several attempts. Longer scenes are coroutines whose delays
 * are tuned to the tweens started just before them.
 */
#include "engine/core/Random.h"
#include "game/analytics/LogHelper.h"
#include "game/boosters/characters/CharacterAnimationHandler.h"
#include "game/data/SimpleSound.h"
#include "game/levels/CurrentGameData.h"
#include "game/modes/minigame/MiniGameController.h"
#include "game/modes/minigame/MiniGameView.h"
#include "game/ui/EffectHandler.h"
#include "game/views/pieces/CustomEntityView.h"
#include "match3/view/ViewFactory.h"

// The sprite is found by building a real view of the goal's piece, asking it for its picture and
// destroying it again. The goal must have a MissionEntity(), as it is dereferenced. The result is
// null when no view comes back or when it is not a CustomEntityView.
Ref<Sprite> PictureOf(const Gildrake::Mission& goal, const Gildrake::IGameController& game)
{
    // The factory takes a controller that is not const, while callers have only a const one, hence
    // the cast.
    const Ptr<Gildrake::View::EntityView> icon = Gildrake::View::ViewFactory::CreateEntityView(
        const_cast<Gildrake::IGameController&>(game), nullptr, *goal.MissionEntity(), Gildrake::DrawMode::MISSION_FOR_PLACEMENT);
    const auto* own = dynamic_cast<Custom::CustomEntityView*>(icon.Get());
    // Read before DestroySelf(), since own points into the view that goes away there.
    const Ref<Sprite> picture = own ? own->RepresentativeSprite() : nullptr;
    if (icon) icon->DestroySelf();
    return picture;
}

/// The first game: a friend runs from a fork, which comes closer with the time. Each part ends at a wall that he crashes through, and
/// the road at a hill where his friends wait.
class MiniGameRoad final : public MiniGameScenery
{
    DESCRIBE(MiniGameRoad, MiniGameScenery, fork, runner, friendOf, wall, road, hill, farHills, waiting, leaving)

public:
    void Begin(const MiniGameController&) override
    {
        GetNode().SetActive(true);
        hill->SetActive(false);
        PutAt(*road, 0);
        for (const Weak<Node>& node : leaving) PutAt(*node, 0);
        PutAt(*fork, ForkStart);
        PutAt(*runner, RunnerStart);
        // RideHome leaves him at the saddle's offset, so a new attempt has to bring him back to
        // the runner's origin.
        friendOf->GetNode().SetLocalPosition({}); // down from the fork
        PutAt(*wall, WallAt);
        wall->SetActive(true);
        RunToWall();
    }
    void OnTime(double share) override
    {
        // A slide that still runs owns the fork, otherwise the clock would pull it out of the
        // slide at each tick. The share is clamped to 0..1, so the fork stays between its two
        // ends: 1 gives -500, 0.5 gives -150 - 175 = -325, and 0 gives -150.
        if (!forkMove.IsRunning()) PutAt(*fork, ForkEnd + float(std::clamp(share, 0.0, 1.0)) * (ForkStart - ForkEnd));
    }

    /// While the board moves on, the road passes below them until the next wall has come.
    Task<> LeavePart() override
    {
        // Only the crash is awaited. The slides below are started and left running, so the caller
        // can move the board during that same second.
        co_await CrashWall().OrThrow();
        const float beyondTheEdge = Width() / 2 + 50 - WallAt;
        // The way is rounded up to whole patterns, so that the road's jump to it can't be seen. It
        // must also put the next wall out of sight and be no shorter than the runner's way back of
        // 270 + 200 = 470. With a width of 1080 the edge asks for 540 + 50 - 270 = 320, so 470
        // counts, which makes 2 patterns or 480. With 2000 it is 780, so 4 patterns or 960.
        const float way = std::ceil(std::max(beyondTheEdge, WallAt - RunnerStart) / RoadPattern) * RoadPattern;
        PutAt(*road, way);
        Slide(*road, 0, 1);
        PutAt(*wall, WallAt + way);
        wall->SetActive(true);
        Slide(*wall, WallAt, 1);
        friendOf->SetTrigger("run");
        forkMove = Slide(*fork, ForkStart, 1);
        // He is carried back with the road, and only on arrival does he set off for the next wall.
        run = Slide(*runner, RunnerStart, 1).OnComplete([this] { RunToWall(); });
    }
    Task<> End(bool isWin) override { return isWin ? RunToFriends() : RideHome(); }

private:
    // These are local x positions. The fork moves from ForkStart to ForkEnd as time runs out, and
    // ForkEnd stays left of RunnerStart, so the clock alone never brings it to him.
    static constexpr float ForkStart = -500, ForkEnd = -150, ForkGone = -1000, RunnerStart = -200, RunnerEnd = 100, WallAt = 270;
    static constexpr float RoadPattern = 240; // repeats after so much

    static void PutAt(Node& node, float x) { node.SetLocalPosition({x, node.LocalPosition().y, 0}); }
    static Tween& Slide(Node& node, float x, float seconds) { return MoveLocalTo(node, {x, node.LocalPosition().y, 0}, seconds); }
    float Width() const { return GetNode().Parent()->Size().x; }

    void RunToWall()
    {
        friendOf->SetTrigger("run");
        run = Slide(*runner, RunnerEnd, 1.5f).SetEase(EaseKind::OutQuad).OnComplete([this] { friendOf->SetTrigger("idle"); });
    }
    Task<> CrashWall()
    {
        friendOf->SetTrigger("crash");
        run = Slide(*runner, WallAt, 0.2f).SetEase(EaseKind::InQuad);
        // As long as the dash to the wall, so the effect and the vanishing wall meet his arrival.
        co_await Frame.Delay(0.2, WhileInUse());
        EffectHandler::CreateEffect("CrashMiniGameWall", wall->Position());
        wall->SetActive(false);
        co_await Frame.Delay(0.2, WhileInUse());
    }

    /// Board and road stay behind, and the hill comes into sight.
    Task<> RunToFriends()
    {
        co_await CrashWall().OrThrow();
        SimpleSound::Play("mini game_exit");
        friendOf->SetTrigger("run");
        const float width = Width();
        // At least 1000 to the left, and further in wide windows: a width of 800 gives -1000, one
        // of 1500 gives -1500.
        forkMove = Slide(*fork, std::min(ForkGone, -width), 2);
        run = Slide(*runner, RunnerEnd, 2);
        // Half of both sizes takes the road's right end to the left edge, when measured from the
        // middle: a road of 2400 in a width of 1000 goes to -1700, and ends at -1700 + 1200 =
        // -500.
        Slide(*road, -(road->Size().x + width) / 2, 2).SetEase(EaseKind::OutQuad);
        for (const Weak<Node>& node : leaving) Slide(*node, -width - 240, 2).SetEase(EaseKind::OutQuad);
        // The hill starts as far to the right as the leaving nodes go to the left, and has the
        // same time and ease, so all of it moves like one landscape.
        PutAt(*hill, width + 240);
        hill->SetActive(true);
        Slide(*hill, 0, 2).SetEase(EaseKind::OutQuad);
        farHills->SetLocalPosition({0, -1000, 0});
        MoveLocalTo(*farHills, {}, 1).SetDelay(1).SetEase(EaseKind::OutBack); // in wide windows
        // Started without waiting, so the friends jump while the hill is still sliding in.
        Jump().Start();
        co_await Frame.Delay(2, WhileInUse());
        friendOf->SetTrigger("clear");
        SimpleSound::Play("Yellow_Clear");
        SimpleSound::Play("Dailyevent_baby");
        co_await Frame.Delay(1.2, WhileInUse());
    }
    Task<> Jump() // one after the other
    {
        for (size_t i = 0; i < waiting.size(); ++i)
        {
            waiting[i]->SetTrigger("clearHelp");
            co_await Frame.Delay(0.1, WhileInUse());
        }
    }

    /// The fork pricks him. Up he goes, comes down on it, and off they ride.
    Task<> RideHome()
    {
        constexpr float reached = RunnerEnd - 165; // its tips are well before its middle
        // The saddle is relative to the runner, who stands at RunnerEnd. The fork stops at 100 -
        // 165 = -65, and he is to sit 80 to the right of its middle, at 15, so the offset is 15 -
        // 100 = -85.
        constexpr Vector3 saddle{reached + 80 - RunnerEnd, 98, 0};
        friendOf->SetTrigger("fail");
        forkMove = Slide(*fork, reached, 0.2f).SetEase(EaseKind::OutBack);
        co_await Frame.Delay(0.12, WhileInUse());
        SimpleSound::Play("baby_uh_oh");
        SimpleSound::Play("boing3");
        Node& rider = friendOf->GetNode();
        RotateTo(rider, 360, 0.36f).SetDelay(0.12f);
        JumpLocalTo(rider, saddle, 110, 0.6f);
        // Outlasts the jump of 0.6 seconds, so he sits before the ride begins.
        co_await Frame.Delay(0.75, WhileInUse());
        const float way = Width() / 2 + 300;
        // Fork and runner are moved by the same way with the same time and ease. If one of them
        // differed, he would slide off the fork.
        forkMove = Slide(*fork, reached - way, 0.8f).SetEase(EaseKind::InBack);
        run = Slide(*runner, RunnerEnd - way, 0.8f).SetEase(EaseKind::InBack);
        co_await Frame.Delay(0.8, WhileInUse());
    }

    Weak<Node> fork, runner, wall, road, hill, farHills;
    Weak<Animation> friendOf;
    std::vector<Weak<Animation>> waiting;
    std::vector<Weak<Node>> leaving;
    // OnTime asks forkMove whether it may place the fork, so each slide of the fork has to be kept
    // there.
    AnimationSlot run, forkMove;
};
REGISTER(MiniGameRoad)

/// A glass that fills with small pieces from below, and gets its cap when its goal is reached. Its label shows what it wants.
class MiniGameBottle final : public Component
{
    DESCRIBE(MiniGameBottle, Component, heap, cap, neck, label, friendOf)

public:
    void Begin(const Gildrake::IPlayGameController& game, Gildrake::Mission& goal)
    {
        filledBy = Ref(&goal);
        wanted = Ref(goal.MissionEntity());
        friendOf->StopRepeat(); // he may still dance for the last attempt, or mourn it
        friendOf->SetAnimation(CharacterAnimationHandler::AnimationType::Idle);
        count = 0;
        // At least 1, because Add divides by it.
        most = std::max(goal.GetInitialGoalCount(), 1);
        cap->SetScale(0);
        const Ref<Sprite> look = PictureOf(goal, game);
        label->SetSprite(look);
        for (const Ref<Node>& slot : heap->Children())
        {
            slot->SetScale(0);
            if (auto* image = slot->Get<Image>()) image->SetSprite(look);
        }
    }
    void Add(bool isLast)
    {
        // Capped, so that shown can't exceed the number of slots, even if more pieces arrive than
        // the goal asked for.
        count = std::min(count + 1, most);
        SimpleSound::Play("rappingCandy_earn");
        if (!friendOf->IsCharacterAnimating()) friendOf->SetAnimation(CharacterAnimationHandler::AnimationType::Special);
        CreateAndFallItem().Start();
        const auto slots = heap->Children();
        // The heap grows in proportion and is rounded down: with 10 slots and a goal of 12, the
        // first piece shows 0.83, so none yet, the third 2.5, so 2, and the twelfth all 10.
        const size_t shown = size_t(float(count) / float(most) * float(slots.size()));
        for (size_t i = 0; i < shown; ++i)
            if (slots[i]->Scale().x == 0) PopIn(slots[i]).Start();
        if (isLast) Close();
    }

    /// The friend hangs his head. A bottle that is not full hiccups, and a piece lands on it.
    Task<> Lose()
    {
        friendOf->SetAnimation(CharacterAnimationHandler::AnimationType::Fail);
        // A full bottle has nothing to hiccup, so only its friend mourns.
        if (count == most) co_return;
        // The holder lives until this coroutine ends, and so the piece stays on his head through
        // the last delay.
        const std::unique_ptr<Gildrake::View::PassingView> piece = MakePiece();
        if (!piece) co_return;
        Node &node = (*piece)->Transform(), &head = friendOf->GetNode();
        SimpleSound::Play("bubble_pop");
        ScaleTo(node, 0.6f, 0.2f);
        JumpTo(node, head.ToWorld({0, 246, 0}), 90, 0.5f);
        // The length of the jump, so that the head is squashed when the piece lands on it.
        co_await Frame.Delay(0.5, WhileInUse());
        SimpleSound::Play("boing3");
        PunchScale(head, {0.05f, -0.1f, 0}, 0.4f, 4);
        co_await Frame.Delay(1.25, WhileInUse());
    }

    // Goals are compared by identity, so two goals for the same kind of piece still have a bottle
    // each.
    bool IsFilledBy(const Gildrake::Mission& goal) const { return filledBy.Get() == &goal; }
    CharacterAnimationHandler& Friend() const { return *friendOf; }

private:
    /// What has arrived drops in through the neck, and lies on the heap a moment later.
    Task<> CreateAndFallItem()
    {
        // Pieces that arrive together would otherwise fall as one.
        co_await Frame.Delay(Random::Range(0.f, 0.33f), WhileInUse());
        const std::unique_ptr<Gildrake::View::PassingView> piece = MakePiece();
        if (!piece) co_return;
        Node& node = (*piece)->Transform();
        node.SetLocalPosition({Random::Range(-20.f, 20.f), float(Random::Range(-5, 5)), 0});
        co_await ScaleTo(node, 0.5f, 0.3f).SetEase(Ease(EaseKind::OutBack, 2)).Ended(WhileInUse()).OrThrow();
        ScaleTo(node, 0, 0.5f).SetEase(EaseKind::InQuad);
        co_await MoveLocalTo(node, node.LocalPosition() - Vector3(0, 40, 0), 0.4f).SetEase(EaseKind::InSine).Ended(WhileInUse());
    }

    /// One of its kind in the neck, still without size. It is gone with its holder.
    std::unique_ptr<Gildrake::View::PassingView> MakePiece() const
    {
        // The piece is made for the game that is being played now. Without one, or before Begin
        // has set wanted, callers get null and leave out their animation.
        const auto game = Custom::CurrentGameData::PlayController();
        const Ptr<Gildrake::View::EntityView> made =
            game && wanted ? Gildrake::View::ViewFactory::CreateEntityView(game, nullptr, *wanted, Gildrake::DrawMode::MISSION) : nullptr;
        if (!made) return nullptr;
        made.As<Custom::CustomEntityView>()->ResetRenderers(SortingLayer::GameEffect, "MaskSprite0", 101);
        made->Transform().SetParent(*neck, false);
        made->Transform().SetLocalPosition({});
        made->Transform().SetScale(0);
        return std::make_unique<Gildrake::View::PassingView>(made, wanted);
    }

    /// Those of one piece don't come in a row. One that the next piece finds still waiting comes once more.
    Task<> PopIn(Ref<Node> slot)
    {
        co_await Frame.Delay(Random::Range(250, 500) / 1000.0, WhileInUse());
        // A second start may find the slot already grown by the first, so it begins from nothing
        // again.
        slot->SetScale(0);
        slot->SetAngle(float(Random::Range(-45, 45)));
        ScaleTo(*slot, 1, 0.2f).SetEase(Ease(EaseKind::OutBack, 2));
    }
    void Close()
    {
        // The cap grows above the neck, lifts from 40 to 45 and drops to 0, which takes 0.3 + 0.2
        // + 0.4 = 0.9 seconds.
        cap->SetLocalPosition({0, 40, 0});
        Sequence::Make()
            .Append(ScaleTo(*cap, 1, 0.3f).SetEase(Ease(EaseKind::OutBack, 3)))
            .Append(MoveLocalTo(*cap, {0, 45, 0}, 0.2f).SetEase(EaseKind::OutQuad))
            .Append(MoveLocalTo(*cap, {}, 0.4f).SetEase(EaseKind::OutBounce))
            .CallAt(0.8f, [] { SimpleSound::Play("puddingBox", false, 0.05f, 2); }) // it lands
            .SetTarget(*cap);
    }

    Weak<Node> heap, cap, neck;
    Weak<Image> label;
    Ref<Gildrake::Mission> filledBy;
    Ref<Gildrake::Entity> wanted;
    Weak<CharacterAnimationHandler> friendOf;
    int count = 0, most = 1;
};
REGISTER(MiniGameBottle)

/// The second game: a bottle for each goal, and a friend beside it.
class MiniGameBottles final : public MiniGameScenery
{
    DESCRIBE(MiniGameBottles, MiniGameScenery, left, right, hurry, leaving)

public:
    void Begin(const MiniGameController& game) override
    {
        hurry->SetScale(0);
        const auto& goals = game.Missions();
        // There are two bottles, so only the first two goals get one. For a goal that is absent or
        // null there is a log entry, and its bottle is left as it was.
        for (size_t i = 0; i < 2; ++i)
        {
            if (i < goals.size() && goals[i]) (i == 0 ? left : right)->Begin(game, *goals[i]);
            else LogHelper::SendAssertLog("MiniGameMissionHandler.SetMission", "Mission is null!!");
        }
    }
    // Whatever is not the left bottle's goal counts for the right one.
    void OnGoalCounted(const Gildrake::Mission& goal, bool isLast) override { (left->IsFilledBy(goal) ? left : right)->Add(isLast); }
    void OnHurry(bool isOn) override
    {
        if (!isOn) return void(banner = ScaleTo(*hurry, 0, 0.3f).SetEase(EaseKind::OutQuad));
        banner = ScaleTo(*hurry, 1, 0.3f).SetEase(Ease(EaseKind::OutBack, 2));
        for (const auto& bottle : {left, right}) bottle->Friend().SetAnimation(CharacterAnimationHandler::AnimationType::Last5Move);
    }
    void OnGameEnd(bool isWin) override
    {
        constexpr auto Special = CharacterAnimationHandler::AnimationType::Special;
        SimpleSound::Play(isWin ? "baby_yeah" : "baby_uh_oh");
        for (const auto& bottle : {left, right})
            if (isWin) bottle->Friend().SetAnimationRepeatedly(Special, false);
            else bottle->Lose().Start();
    }
    // A win starts the shrinking and returns at once. A loss waits as long as the bottles' Lose
    // takes, which OnGameEnd started unawaited: 0.5 + 1.25 = 1.75 seconds. Change them together.
    Task<> End(bool isWin) override
    {
        if (isWin) ScaleTo(*leaving, 0, 0.3f).SetEase(EaseKind::InBack); // the popup's coins are counted there
        else co_await Frame.Delay(1.75, WhileInUse());
    }

private:
    Weak<MiniGameBottle> left, right;
    Weak<Node> hurry, leaving;
    AnimationSlot banner;
};
REGISTER(MiniGameBottles)
