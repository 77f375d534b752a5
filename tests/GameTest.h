#pragma once

#include "engine/core/Calendar.h"
#include "engine/scene/Node.h"
#include "match3/model/ColorIndex.h"
#include "tests/GameProcess.h"
#include "tests/Ground.h"

namespace Gildrake
{
class Tile;
}

/// The real game, through its real start-up, played with a finger:
///
///     TEST_F(GameTest, TheGiftComesOnceADay)
///     {
///         PrepareCleared(20);
///         const int coins = PlayAndKill([] { Tap("GiftPopup/Take"); return Wallet::GetItemCount("coin"); });
///         PassDays(1);
///         Play([&] { WaitFor("GiftPopup"); EXPECT_EQ(Wallet::GetItemCount("coin"), coins); });
///     }
///
/// Each script runs in a fresh process on the same data. It sees all that the test has set up until then, but hands back only what it
/// returns: a number, a text, a described record or a list of those. So the test itself leaves the game's classes and the store alone.
class GameTest : public testing::Test
{
public:
    using Script = std::function<void()>;
    using Place = std::source_location;

    // ---- in the test

    /// Starts the game, runs the script from its first frame, and quits as a player does.
    template <class S> static auto Play(S script) { return Launch(Kind::Play, script); }
    /// The same, but the game dies where the script ends, and saves nothing more.
    template <class S> static auto PlayAndKill(S script) { return Launch(Kind::PlayAndKill, script); }
    /// As Play, for a script that may call GameProcess::KillIn. Tells whether the kill has come.
    static bool PlayUntilKilled(const Script& script);
    /// Without starting the game: puts something into the player's data, or looks at it.
    template <class S> static auto Prepare(S script) { return Launch(Kind::Prepare, script); }

    /// A player who has been here before and has cleared so many levels: his game opens in the lobby. A new one's opens level 1.
    /// A game that ended in the middle of a level opens that level again. No lessons come unless TutorialManager::showing is set.
    static void PrepareCleared(int level);
    static void PrepareAllCleared(); // the whole road, to the end of its last episode
    /// Without this, the player has had the day's reward whenever he enters the lobby, so that its popup is in no test's way.
    static void OweDailyRewards();

    /// Without this, no event in seasons runs. With no names, all do.
    static void AllowEvents(const std::set<std::string>& names = {});
    /// Without this, neither the piggy bank nor a bundle opens by itself, unless the test sets the date of a holiday.
    static void AllowOffers();
    /// From now on the player is a tester, in a script or from the next start on.
    static void BecomeTester();
    /// The player of a test has agreed to the terms, and has answered the consent form, unless the test says this first.
    static void AskForConsent();

    /// Plays the script once. Then, for each state that a kill after any of its frames would have left on the disk, starts the game on
    /// that state and runs the check. Tells how many states there were.
    static int KillAtAnyFrame(const Script& script, const Script& check);

    /// A game that runs beside others: its script runs up to a Yield(), and on to the next with GoOn(). It is killed with its handle.
    [[nodiscard]] static GameProcess PlayMeanwhile(const Script& script);

    /// The games that start from now on have this phone's data folder; the first is "phone". The servers are the same for all.
    static void UsePhone(std::string_view name);

    // ---- in the test, while no game runs; or in a script, with the game in the background
    static void Pass(Engine::TimeSpan span);
    static void PassDays(double days) { Pass(Engine::TimeSpan::FromDays(days)); }

    // ---- in a script. What is waited for in vain, for a minute of game time, ends the test and leaves a picture.

    static void Step(int frames = 1); // what other threads and the servers do takes no game time
    static void Wait(double seconds) { Step(int(std::lround(seconds * 60))); }
    static void WaitUntil(const std::function<bool()>& condition, Place where = Place::current());
    static void AfterEachFrame(Script look);
    static void Yield() { GameProcess::Yield(); }

    /// A name is that of an active node, wherever it is; "ClearPopup/Next" is a Next anywhere below a ClearPopup.
    static Engine::Ptr<Engine::Node> Find(std::string_view name);
    static bool IsShown(std::string_view name) { return bool(Find(name)); }
    static Engine::Node& WaitFor(std::string_view name, Place where = Place::current());
    static void WaitUntilGone(std::string_view name, Place where = Place::current());
    static std::string TextOf(std::string_view name, Place where = Place::current()); // waits for it; its texts, with '|' between

    /// Waits until a finger can reach it.
    static void Tap(std::string_view name, Place where = Place::current());
    static bool CanTap(std::string_view name);
    static std::vector<Engine::Node*> WithinReach(); // every control that a finger can reach now
    static void TapAt(Engine::Vector2 screen); // in pixels from the lower left corner, as in those below
    static void Drag(Engine::Vector2 from, Engine::Vector2 to, int frames = 10);
    static Engine::Vector2 OnScreen(const Engine::Node& node);
    static Engine::Vector2 OnScreen(const Gildrake::Tile& tile);
    static void PressBack();

    // Short cuts, from wherever the game is. Each waits for the start-up, which costs about a hundred frames.
    static void WaitForPage(Place where = Place::current()); // whichever comes; a lobby is at rest or shows its first popup
    static void GoToLobby(Place where = Place::current()); // what it opens by itself still comes
    static void WaitForLobby(Place where = Place::current()); // it has shown all that it had to, and can be touched
    static void EnterLevel(int level, Place where = Place::current()); // without its ready popup; the opening is still to come

    static bool IsPlayersTurn();
    static bool DoAsTheHandShows(); // false when no lesson points at the board

    // In a level; each waits for the player's turn first.
    static void WaitForTurn(Place where = Place::current());
    static void MakeMove(Place where = Place::current()); // the one that the hint would show
    static void WinLevel(Place where = Place::current()); // at once; what follows the end takes its course
    static void LoseLevel(Place where = Place::current());
    /// So many pieces of the colour are matched, as far as events see. The board stays as it is.
    static void Collect(Gildrake::ColorIndex color, int count, Place where = Place::current());

    /// Whether this game's console has had a line that holds the text.
    static bool WasLogged(std::string_view text);

    /// Keeps the frame at hand as build/pictures/NAME.png.
    static void Shoot(const std::string& name);

private:
    enum class Kind { Prepare, Play, PlayAndKill };

    static GameProcess Start(Kind kind, const std::function<std::string()>& script);
    static std::string RunToItsEnd(Kind kind, const std::function<std::string()>& script);

    template <class S> static auto Launch(Kind kind, S& script)
    {
        using Result = std::invoke_result_t<S>;
        if constexpr (std::is_void_v<Result>) RunToItsEnd(kind, [&] { return script(), std::string(); });
        else
        {
            Result result{};
            Engine::FromJson(result, Engine::ParseJson(RunToItsEnd(kind, [&] { return Engine::WriteJson(Engine::ToJson(script())); })));
            return result;
        }
    }
};
