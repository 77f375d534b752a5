#pragma once

#include "engine/drawing/Sprite.h"
#include "game/data/RewardInfo.h"
#include "game/levels/PageType.h"
#include "game/levels/PlayPageParam.h"

namespace Custom
{
class CustomGameInitializer;
}

/// What tells the two games apart on the screens that they share.
struct MiniGameTraits
{
    Custom::LevelPlayMode Kind;
    PageType Page;
    std::string_view Name; // with which its popups begin
    std::string_view LevelSet, Music;
    Ref<Sprite> (*Background)();
    Ref<Custom::CustomGameInitializer> (*Rules)();
    double Seconds; // for each part of its board
    bool HasRealClock; // which waits only for the question whether to leave; else for all popups, and while the board moves on
    bool ShowsLostTrials; // to a maker, as to a player; else he is back in the editor at once

    std::string PopupFor(std::string_view purpose) const { return fmt::format("{}{}Popup", Name, purpose); }
};

/// One of the two short games against the clock that wait between some levels of the map. The player's place there is the highest level
/// that he has cleared; each game has levels of its own, which go on whether he wins or not.
class MiniGame : public MiniGameTraits
{
public:
    static MiniGame& Of(Custom::LevelPlayMode kind);
    static RewardInfo Reward() { return RewardInfo::Coin(100); }

    /// Which of them waits after this level of the map; Normal for none.
    static Custom::LevelPlayMode ScheduledAfter(int clearedLevel);
    static inline bool areOffered = true; // not to the player of a test, unless it is about them

    /// It waits now, and has neither been won nor passed over.
    bool IsDue() const { return IsDueAfter(Place()); }
    virtual int NextLevel() const = 0;
    virtual bool NeedShowTutorial() const = 0;
    virtual void OnShownTutorial() = 0;

    Task<> Offer(); // with its ready popup
    void Play(Ref<Custom::PlayPageParam> level);

    // ---- how it ends: each is booked, and reported
    void Win(); // with the reward
    virtual void Fail() = 0; // he may try again
    virtual void GiveUpAfterFail() = 0;
    virtual void Quit() = 0;
    virtual void Skip() = 0; // without having played

    // ---- for testers
    /// The level of the map after which it comes next; -1 for none, and for others. Its own levels go on as if all before had been played.
    int SetNextMiniGameLevelForce();
    virtual void ForceShowMinigame() {} // it waits at once, wherever he is on the map; only the second

protected:
    explicit MiniGame(const MiniGameTraits& traits) : MiniGameTraits(traits) {}
    ~MiniGame() = default;

    static int Place();
    virtual bool IsDueAfter(int clearedLevel) const = 0;
    virtual void ResetData() = 0; // its levels begin anew
    virtual void CountAsPlayed(int normalLevelIndex) = 0; // the game that waited after that level of the map
    virtual void OnEnter() {}
    virtual void BookWin() = 0;

    struct Counts
    {
        int fails, skips, exits; // since the last win
    };
    virtual Counts GetCounts() const = 0;
    void Report(std::string_view event) const; // of entering or passing over
    void ReportEnd(bool isWin) const;

private:
    Ref<Custom::PlayPageParam> MakeParam() const;
    std::string EventName(std::string_view event) const; // in the logs
};
