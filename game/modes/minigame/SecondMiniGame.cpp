#include "game/data/SavedValue.h"
#include "game/modes/minigame/MiniGames.h"

namespace
{

struct MiniGame2UserData
{
    DESCRIBE_RECORD(MiniGame2UserData, failCount, skipCount, exitCount)
    int failCount = 0, skipCount = 0, exitCount = 0;
};

SavedValue<bool> ShownTutorial{"MiniGame2_ShownTutorial", InCloud};
SavedValue<int> PassedLevelCount{"MiniGame2_PassedLevelCount", InCloud, 0, Within<0, 100000>};
SavedValue<int> LastPassedNormalLevelIndex{"MiniGame2_LastPassedNormalLevelIndex", InCloud};
SavedValue<std::string> UserData{"MINI_GAME_2_USER_DATA", InCloud};

/// Two bottles to fill within a minute.
class SecondMiniGame final : public MiniGame
{
public:
    SecondMiniGame() : MiniGame(Custom::LevelPlayMode::MiniGame2, 60.5, "minigame2") {}

    bool IsDue() const override { return ScheduledAfter(Place()) == Kind && LastPassedNormalLevelIndex() < Place(); }
    int NextLevel() const override { return PassedLevelCount() + 1; }
    bool NeedsLesson() const override { return !ShownTutorial(); }
    void OnLessonShown() override { ShownTutorial = true; }

    void Fail() override
    {
        ReportEnd(false);
        Count([](MiniGame2UserData& counts) { ++counts.failCount; });
    }
    void GiveUpAfterFail() override
    {
        Report("skip");
        PassedLevelCount += 1;
        PassOver();
    }
    void Quit() override
    {
        ReportEnd(false);
        PassedLevelCount += 1;
        Count([](MiniGame2UserData& counts) { ++counts.exitCount; });
        Report("skip");
        PassOver();
    }
    void Skip() override
    {
        Report("skip");
        PassOver();
    }

private:
    void BookWin() override
    {
        LastPassedNormalLevelIndex = Place();
        PassedLevelCount += 1;
        Count([](MiniGame2UserData& counts) { counts = {}; });
    }
    void PassOver()
    {
        LastPassedNormalLevelIndex = Place();
        Count([](MiniGame2UserData& counts) { ++counts.skipCount; });
    }

    static MiniGame2UserData Read()
    {
        MiniGame2UserData counts;
        if (const std::string text = UserData(); !text.empty()) Engine::Guard([&] { FromJson(counts, Engine::ParseJson(text)); });
        return counts;
    }
    template <class Change> static void Count(Change&& change)
    {
        MiniGame2UserData counts = Read();
        change(counts);
        UserData = Engine::WriteJson(Engine::ToJson(counts));
    }
    Counts GetCounts() const override
    {
        const MiniGame2UserData counts = Read();
        return {counts.failCount, counts.skipCount, counts.exitCount};
    }
};

}

MiniGame& MiniGames::Second()
{
    [[clang::no_destroy]] static SecondMiniGame game;
    return game;
}
