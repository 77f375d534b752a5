/*
 * Brings one level or one screen up when the program starts, and ends the program with exit code 1
 * if that fails. OfLevel and OfScreen check the request and hand a coroutine to Expect, which
 * keeps it in showWork and has the argument handlers parsed. The handler below starts Show, which
 * awaits that work and then sets isShown. WaitUntilShown plays frames until it sees this flag, so
 * one of the two Of methods has to come first and SeeWhetherItStays last. The entry step runs the
 * same work again for a level when somebody returns to the lobby.
 */
#include "tools/preview/Preview.h"

#include "engine/core/Program.h"
#include "engine/scene/Template.h"
#include "engine/store/Folders.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"
#include "game/app/LevelRoad.h"
#include "game/app/SwitchSceneManager.h"
#include "game/levels/DrawnLevels.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/play/BoardPage.h"
#include "game/ui/MessageBoxAnim.h"
#include "tools/editor/LevelFile.h"
#include "tools/levels/LevelBook.h"
#include "tools/levels/LevelPlayer.h"
#include "tools/levels/LevelSketch.h"
#include "tools/preview/AnyScreen.h"
#include "ui_framework/pages/PageManager.h"

using namespace Custom;

// ---- a level

/// Of the book, as it is drawn now. An installed game has no book, but the levels that were made from it.
static std::string PageToJson(int number)
{
    // The sketches' path decides the source, not whether the page is found. With a book that lacks
    // the number, the installed levels are not tried and the throw below is reached.
    if (std::filesystem::exists(Folders::Assets() / LevelBook::SketchesPath))
    {
        const LevelBook book = LevelBook::Read(Folders::Assets());
        if (const auto page = book.Pages().find(number); page != book.Pages().end()) return LevelSketch::ToJson(page->second.sketch);
    }
    else if (const auto level = DrawnLevels::FileOf(fmt::format("MASTER/000_NORMAL/000_NORMAL/{}.json", number)); !level.empty())
        return DrawnLevels::Read(level);
    throw std::runtime_error("there is no such file, and the book has no such level");
}

/// A maker's trial, which costs and counts nothing.
static Ref<PlayPageParam> ReadLevel(const std::string& file)
{
    try
    {
        const auto level = New<PlayPageParam>();
        // FromText also writes the number into the level. "12" is page 12 unless a file of that
        // name exists; "12.json" is read as a file but keeps 12 as its number.
        const bool isNumbered = FromText(level->oneBasedLevelIndex, std::filesystem::path(file).stem().string());
        const bool isPage = isNumbered && !std::filesystem::exists(file) && !std::filesystem::path(file).has_extension();
        level->levelString = isPage ? PageToJson(level->oneBasedLevelIndex) : LevelSketch::FileToJson(file);
        // Nothing reads this object afterwards. It is built here so that whatever it throws leaves
        // with the file's name in front.
        const LoadedLevel isOne(level->levelString);
        // A name that is no number takes the place after the highest cleared level: with 41
        // cleared it is played as 42.
        if (!isNumbered) level->oneBasedLevelIndex = PlayerInfo::HighestClearedLevelIndex() + 1;
        level->LevelPlayMode = LevelFile::KindOf(std::filesystem::absolute(file).string());
        level->fromEdit = level->fromLobby = level->hasOwnBoard = true;
        // Keeps the name and not the text, so that a later call sees what the file holds by then.
        level->ReadAgain = [file] { return ReadLevel(file); };
        return level;
    }
    catch (const std::system_error& error)
    {
        throw std::runtime_error(fmt::format("{}: {}", file, error.code().message()));
    }
    catch (const std::exception& error)
    {
        throw std::runtime_error(fmt::format("{}: {}", file, error.what()));
    }
}

/// The maker draws on while it is played: a mistake is told, and the level read when it is mended.
static Task<Ref<PlayPageParam>> ReadLevelWhenItCanBe(std::string file)
{
    // The last message outlives each round. The exchange below yields the former one, so the same
    // mistake is told once however often it is met, and a different one is told anew.
    for (std::string told;;)
    {
        try
        {
            co_return ReadLevel(file);
        }
        catch (const std::exception& error)
        {
            if (std::exchange(told, error.what()) != told)
            {
                fmt::print(stderr, "{}\n", told);
                MessageBoxAnim::ShowText(told, 5000, 1);
            }
        }
        // Stands outside the handler because a coroutine cannot await inside a catch block.
        co_await Frame.Delay(0.5);
    }
}

static Task<> ShowLevel(std::string file)
{
    LevelRoad::Start(co_await ReadLevelWhenItCanBe(file));
    const auto isPlayed = []
    {
        const Ptr<BoardPage> page = Q7NModule::Thimbrel::PageManager::CurrentPage().As<BoardPage>();
        return page && page->IsPlayersTurn();
    };
    // Being back in the lobby with nothing loading means that the level was left or never opened.
    // Without that second condition the wait would go on for good; the next line tells the two
    // endings apart.
    co_await Frame.Until([&] { return isPlayed() || (SwitchSceneManager::IsInLobby() && !SwitchSceneManager::OnLoading); });
    if (!isPlayed()) throw std::runtime_error(file + ": the level does not begin");
}

// ---- a screen

static Task<> ShowScreen(std::string name)
{
    Template::Named(name)->Check();
    SwitchSceneManager::SwitchPage(PageType::Level);
    co_await Frame.Until(AnyScreen::IsAtRest);
    const std::vector<AnyScreen::Sample> samples = AnyScreen::Samples(name);
    if (samples.empty()) throw std::runtime_error(name + " cannot be opened alone: it names no Samples()");
    const Task<> opened = AnyScreen::Open(name, samples.front());
    const auto isThere = [&] { return AnyScreen::Find(name) && AnyScreen::IsAtRest(); };
    // A page's task is done at once, while the page may still be on its way in. So a finished task
    // counts as the end only when the screen cannot be found either.
    co_await Frame.Until([&] { return isThere() || (opened.IsDone() && !AnyScreen::Find(name)); });
    // Only a finished task is awaited, to bring out its exception. A popup's task lasts until the
    // popup closes, so awaiting it sooner would hold up the preview for as long as it is open.
    if (opened.IsDone()) co_await opened.OrThrow();
    if (!isThere()) throw std::runtime_error(name + " goes away at once");
}

// ---- the program

/// What is shown, which ends when that is at rest.
[[clang::no_destroy]] static std::function<Task<>()> showWork;
// Set after a failure too, so it says that Show has come to its end and not that it went well.
static bool isShown = false;
static std::string screen; // empty for a level

// The work is stored before the arguments are parsed, because the handler's test looks at showWork
// and not at the word "Preview".
static void Expect(std::function<Task<>()> show)
{
    showWork = std::move(show);
    EnvironmentArgumentHelper::ParseArguments(std::vector<std::string>{"Preview"});
}

void Preview::OfLevel(const std::string& file)
{
    // Read here only for what it throws, so that a bad file is refused before the start. ShowLevel
    // reads it again and so gets later changes.
    ReadLevel(file);
    Expect([file] { return ShowLevel(file); });
}

void Preview::OfScreen(const std::string& name)
{
    if (const std::string why = AnyScreen::WhyNot(name); !why.empty()) throw std::invalid_argument(why);
    screen = name;
    Expect([name] { return ShowScreen(name); });
}

static void GiveUp(std::string_view why)
{
    fmt::print(stderr, "{}\n", why);
    EnvironmentArgumentHelper::ExitCode = 1;
    Program::Quit();
}

/// Who is no tester has no log, but a maker wants to hear what fails in his work.
static void TellFailures()
{
    // Holds the hook that was there before. Show can run several times, and without the check
    // below a second exchange would put the lambda itself in here, which would then call itself
    // without end.
    static decltype(Reports::Failed) log = nullptr;
    if (log) return;
    log = std::exchange(Reports::Failed, [](const std::exception_ptr& failure, const std::source_location& where)
    {
        fmt::print(stderr, "{}\n", Describe(failure, where));
        log(failure, where);
    });
}

static Task<> Show()
{
    TellFailures();
    // Carried out of the handler so that the templates' problems are printed first and the reason
    // for giving up last.
    std::string failure;
    try
    {
        co_await showWork().OrThrow();
    }
    catch (const std::exception& error)
    {
        failure = error.what();
    }
    for (const std::string& problem : Template::TakeProblems()) fmt::print(stderr, "{}\n", problem);
    if (!failure.empty()) GiveUp(failure);
    isShown = true;
}

void Preview::WaitUntilShown(const std::function<void()>& playFrame)
{
    // 3600 frames, which is the minute of the messages below at sixty frames a second.
    constexpr int patience = 60 * 60; // frames
    for (int frame = 0; frame < patience && !isShown && !Program::IsQuitting(); ++frame) playFrame();
    // When Show has given up, the program is quitting already and the reason is printed, so no
    // second one is added.
    if (!isShown && !Program::IsQuitting())
        GiveUp(screen.empty() ? "After a minute nobody can make a move on this board. \"levels verify\" may know why."
                              : "After a minute " + screen + " is not at rest.");
}

void Preview::SeeWhetherItStays()
{
    // For a level the name is empty, and nothing is looked for.
    if (!screen.empty() && !AnyScreen::Find(screen)) GiveUp(screen + " has gone by itself: give it fewer --frames");
}

static const ListEntry showsItAtTheStart(EnvironmentArgumentHelper::Handlers, 15, []
{
    return EnvironmentArgumentHelper::Handler{
        .IsValidArgument = [](const auto&) { return bool(showWork); }, .Activate = [](const auto&) { Show().Start(); }, .isWatched = true};
});

/// The lobby opens nothing by itself. Who comes back from the level plays it again, as it is drawn by then.
static const EntryStep endsTheEntry("Preview", {.First = EntryPhase::Arrival + 35, .FromLevel = EntryPhase::Arrival + 35},
                                    []() -> Task<EntryStep::Result>
{
    using Result = EntryStep::Result;
    // Without a preview the step stands aside. With one, a level is played again, but a screen is
    // not opened a second time.
    if (!showWork) co_return Result::DidNotShow;
    if (screen.empty()) co_await Show(); // until then nobody can leave the lobby for elsewhere
    co_return Result::StopTasks;
});
