#pragma once

#include "engine/animation/Animation.h"
#include "engine/animation/Tween.h"
#include "game/play/CustomPlayGameState.h"
#include "game/rules/board/BoardViewRoles.h"
#include "game/views/play/GameBoardView.h"

class MiniGameController;

/// What a goal's pieces look like.
Ref<Sprite> PictureOf(const Gildrake::Mission& goal, const Gildrake::IGameController& game);

/// What stands around a mini game's board, and tells how it goes.
class MiniGameScenery : public Component
{
    DESCRIBE(MiniGameScenery, Component)

public:
    virtual void Begin(const MiniGameController& game) {}
    virtual void OnGoalCounted(const Gildrake::Mission& goal, bool isLast) {} // a piece of it has arrived
    virtual void OnTime(double share) {} // of the time that is left
    virtual void OnHurry(bool isOn) {} // the last ten seconds begin, or end
    virtual Task<> LeavePart() { return Task<>::Done(); } // before the board moves on
    virtual void OnGameEnd(bool isWin) {}
    virtual Task<> End(bool isWin) { return Task<>::Done(); } // before the popup
};

/// The board of a mini game, its clock and its scenery.
class MiniGameView final : public Custom::GameBoardView,
                           public Custom::IInitializedView,
                           public Custom::IMiniGamePlayView,
                           public Custom::IBoardShaker
{
    DESCRIBE(MiniGameView, Custom::GameBoardView, scenery, clock, timeText, timeBar, warning, lessonNodes)

public:
    using GameBoardView::Initialize;
    void Initialize(Gildrake::IPlayGameController& controller, Custom::IGameListener& gameListener) override;
    void OnLoadCompleted() override;
    void OnCreateMission(Gildrake::Mission& mission) override;
    Task<> OnSwap(Gildrake::Tile& from, Gildrake::Tile& to, Gildrake::SwapReason reason) override;
    void OnInitialPushedState();
    void OnGameEnd(bool isWin, int score, bool isForced) override;
    void ClearAll() override;
    Task<> OnShuffle(std::vector<Gildrake::ShuffleHistory> histories, Gildrake::ShuffleReason reason) override;
    void OnCombo(int combo) override {}

    // The first game's; the second stands still among its bottles.
    void ShakeBoard(float power) override;
    void ShakeBoardAndUI() override;

    bool IsInitialized() const override { return isInitialized; }
    bool IsMissionComplete() const override;
    float RemainTime() const override;
    bool IsMovingOn() const { return moves > 0; } // to the next part: the clock stands

    void ShowTime();
    void BringGoals(); // into sight, where they stay for further attempts
    Task<> ShowEnd(bool isWin) { return scenery->End(isWin); }
    const std::vector<Weak<Node>>& LessonNodes() const { return lessonNodes; }

protected:
    double BlastMergeSeconds() const override { return 1.1; }
    void LogAbilityFailure(const Gildrake::Ability& ability, const std::vector<Gildrake::Tile*>& targetTiles,
                           const std::exception& failure) const override;
    void OnUpdateCamera(Ptr<Gildrake::CameraGlobalSetting> cameraSetting) override;
    Task<> MoveCamera(Gildrake::BoardArea boardArea, bool withAnimation) override;
    Ptr<Gildrake::View::MissionView> CreateMissionView(Gildrake::Mission& mission) override;
    Task<> AnimateAchievedMission(Gildrake::Mission& mission, Ptr<Gildrake::Tile> tile, Ptr<Gildrake::Entity> removedEntity) override;
    void CountArrival(Gildrake::View::MissionView& counter, Gildrake::Mission& mission, const Gildrake::Entity& removedEntity) override;
    Ptr<Gildrake::View::EntityView> CreateEntityViewForCollect(Gildrake::Entity& entity) override;

private:
    MiniGameController& Game() const;
    void ShowOnly(const Gildrake::BoardArea& part, float seconds = 0);
    void SetWarning(bool isOn);
    void Shake(float strength, float seconds, int vibrato);
    void Throb(bool isOn); // the second game's clock, in the last seconds while they pass

    Weak<MiniGameScenery> scenery;
    AnimationSlot shake;
    Animator clock{"calm", "hurry"};
    Weak<Text> timeText;
    Weak<Image> timeBar;
    Weak<Node> warning;
    std::vector<Weak<Node>> lessonNodes;

    bool isInitialized = false, isThrobbing = false, areGoalsInSight = false;
    int moves = 0;
};
