#pragma once

#include "engine/core/Event.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/play/PlayGameController.h"

/// The first game's rules: a board in parts, one after the other, with larger cells and goals for each.
class MiniGameRules final : public Custom::CustomGameInitializer
{
public:
    MiniGameRules();

    float TileWidth() const override { return 86; }
    float TileHeight() const override { return 86; }
    int MissionCount() const override { return 1; }
    int ScoreCount() const override { return 0; } // no stars
    bool PlaysPartByPart() const override { return true; }

    // nothing comes out of what draws from these
    const Named<Gildrake::Entity>& MysteryEntities() const override { return noPieces; }
    const std::vector<Gildrake::CreatorDetail>& SpreaderEntities() const override { return nothing; }
    const std::vector<Gildrake::CreatorDetail>& SpecialPieceEntities() const override { return nothing; }
    const std::vector<Gildrake::CreatorDetail>& BossAttackEntities() const override { return nothing; }

    const Gildrake::GameStates& States() const override { return states; }

private:
    Gildrake::GameStates states;
    Named<Gildrake::Entity> noPieces;
    std::vector<Gildrake::CreatorDetail> nothing;
};

/// A board against the clock instead of counted moves. The page lets the time pass.
class MiniGameController final : public Gildrake::PlayGameController
{
public:
    static constexpr int MoveCount = 99999;

    MiniGameController(Gildrake::IGameInitializer& rules, Ptr<Gildrake::IPlayGameView> view, double seconds);

    void StartGame() override;
    void OnChangeAllowedMove(int newAllowedMove) override;
    Task<> SendDestroyEntity(Gildrake::Tile& tile, Gildrake::Entity& destroyedEntity, bool ignoreMission, bool ignoreEffect,
                             Gildrake::HitType hitType) override;

    // ---- the clock
    double SecondsLeft() const { return secondsLeft; }
    double SecondsInAll() const { return secondsInAll; }
    void PassTime(double seconds);
    void PassRealTime(); // what has gone by since the last call, in the background too; none by the first after a pause
    void SetPaused(bool value);
    void AddSeconds(double seconds) { secondsLeft += seconds; } // for testers

    Event<int> OnElapseSecond; // so many whole ones are left
    Event<double, bool> OnPause; // with what is left; true when it stands
    Event<> OnEndTimer; // all are over

    bool IsMoving() const; // from the player's swap until all has fallen and been looked after

    // ---- the parts
    int DoneParts() const { return doneParts; }
    /// Its goals and its time are the next part's at once, so a part that is won cannot be lost any more. False when none follows.
    bool GoToNextPart();

protected:
    Ref<PlayGameController> Copy() const override { return New<MiniGameController>(*this); }
    void OnLoadCompleted() override;

private:
    std::vector<Gildrake::CameraDetailParameter>* Parts() const;

    double secondsInAll, secondsLeft;
    int lastSecond; // that was told
    bool isPaused = false;
    std::optional<double> countedUntil; // of the real time
    int doneParts = 0;
};
