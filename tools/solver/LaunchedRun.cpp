// `play RunGroup=nightly Levels=1-20 PlayCount=3` has the solver play without anybody watching. Each result goes to the solvers' log, and
// the program ends with the last one. ExtraParameter="CHALLENGE BLUE" says more: the data set, who comes along, the levels of an event.
#include "engine/core/Calendar.h"
#include "engine/core/Encoding.h"
#include "engine/core/Patience.h"
#include "engine/core/Program.h"
#include "engine/core/TimeScale.h"
#include "engine/device/Phone.h"
#include "engine/drawing/Window.h"
#include "engine/net/Http.h"
#include "foundation/config/Configuration.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"
#include "game/data/CheatData.h"
#include "platform/core/PlatformContext.h"
#include "platform/datasets/DataSetManager.h"
#include "tools/levels/SketchWords.h"
#include "tools/makers/ConsoleLogger.h"
#include "tools/makers/SheetWriter.h"
#include "tools/solver/SolverManager.h"

#include <fstream>
#include <sstream>

namespace Custom
{

namespace
{

using Arguments = EnvironmentArgumentHelper::Arguments;
using Q7NModule::DataSetManager::DataSetManager;

// One run from its arguments to the program's end. The constructor checks the levels and opens the
// log; Run starts the solver, whose records come to OnEndGame one by one and go from there into
// the tally, the log file and a request to the solvers' log.
class LaunchedRun : public Object
{
public:
    // The keys are looked up in small letters; the last argument is the value for when the key is
    // absent.
    explicit LaunchedRun(const Arguments& arguments) : group(EnvironmentArgumentHelper::Get<std::string>(arguments, "rungroup", "RunGroup"))
    {
        setting = {.levels = EnvironmentArgumentHelper::Get<std::string>(arguments, "levels", "1"),
                   .playCount = EnvironmentArgumentHelper::Get(arguments, "playcount", 1),
                   .allowedMoveMultiplier = EnvironmentArgumentHelper::Get(arguments, "movemultiplier", 3.f)};
        SolverManager::CheckLevels(setting.levels);

        std::filesystem::create_directories(group); // not for a run that is refused
        // The new identifier gives each run a file of its own, so that runs of the same group can
        // share the folder.
        log.open(std::filesystem::path(group) / (NewGuid() + ".txt"));
        Write(fmt::format("StartApplication: {}", DateTime::Now().ToString()));
        for (const auto& [name, value] : arguments) Write(fmt::format("Parameter: {}: {}", name, value));
    }

    Task<> Run()
    {
        constexpr float speed = 20;
        constexpr double patience = 10; // for the last answers
        // Catches an end that Run did not bring about, such as a closed window. hasEnded is
        // static, so the hook can read it without holding on to the run.
        Program::At(FrameStage::Finish, []
        {
            if (hasEnded) return;
            fmt::print(stderr, "The run was closed before its end.\n");
            EnvironmentArgumentHelper::ExitCode = 1;
        });
        Window::Resize({90, 160});
        Window::PausesMinimized = false;
        New<SheetWriter>(SolverManager::SheetId(), group, SolverRecord::Header())->Open(); // for whoever writes about the run
        // A local of the coroutine, so it lasts across the awaits below until Run is over.
        const TimeScale hurry(speed);
        // One reading starts two clocks: begun for the total, and levelBegun for the first level,
        // which OnEndGame moves on.
        const double begun = levelBegun = Monotonic::Seconds();
        co_await SolverManager::StartSolver(setting, [self = Ref(this)](const SolverRecord& record) { self->OnEndGame(record); });
        const double seconds = Monotonic::Seconds() - begun;
        // Level 0 with the result "TOTAL" and no moves stands for the whole run among the lines of
        // its levels.
        Send(0, seconds, "TOTAL", 0, 0, {});
        Write(fmt::format("OnEndSolver: {}", seconds));
        // Deliver is started without being awaited, so quitting right after the last level could
        // cut off its request. The limit is in real time, because the game's own runs faster here,
        // and it keeps a silent server from holding the program open.
        co_await AtMostRealTime(patience, [self = Ref(this)] { return self->underWay == 0; });
        fmt::print("{}\n", tally.Plays());
        if (!tally.cancelled.empty()) fmt::print(stderr, "{}\n", tally.Cancelled());
        // A run in which no level came to an end counts as failed, even though the solver itself
        // returned.
        if (tally.ended == 0) EnvironmentArgumentHelper::ExitCode = 1;
        // Has to precede Quit, or the hook above would report a finished run as closed early.
        hasEnded = true;
        Program::Quit();
    }

private:
    void OnEndGame(const SolverRecord& record)
    {
        tally.Add(record);
        // The exchange ends one level's time and begins the next: if levelBegun is 100 and now is
        // 130, this level took 30 seconds and the following one counts from 130. Whatever passes
        // between two levels falls to the later one.
        const double now = Monotonic::Seconds(), seconds = now - std::exchange(levelBegun, now);
        Send(record.LevelIndex, seconds, NameOf(record.EndResult), record.InitialMoveCount, record.UsedMoveCount, record.GetValue());
        Write(fmt::format("OnEndGame: {}", seconds));
    }

    void Send(int level, double seconds, const std::string& end, int initialMoves, int usedMoves, const std::vector<std::string>& values)
    {
        const std::string host = Q7NModule::ConfigurationSystem::Configuration::Get<std::string>("SolverLog_Url", "");
        std::string url =
            fmt::format("{}/log.xlg?AppId={}&AppVersion={}&RunGroup={}&LevelIndex={}&ExecutionTime={}&EndResult={}"
                        "&InitialMoveCount={}&UsedMoveCount={}",
                        host, EscapeUrl(Vorteq::PlatformContext::AppID()), EscapeUrl(Phone::Get().AppVersion()), EscapeUrl(group), level,
                        EscapeUrl(TimeSpan::FromSeconds(seconds).ToString()), end, initialMoves, usedMoves);
        // Further values are numbered from 1: "a" and "b" become &v1=a&v2=b. They are escaped,
        // since a stray & would begin another parameter.
        for (size_t i = 0; i < values.size(); ++i) url += fmt::format("&v{}={}", i + 1, EscapeUrl(values[i]));
        // Not awaited, so the solver goes on to its next level while the answer is under way.
        Deliver(std::move(url)).Start();
    }

    Task<> Deliver(std::string url)
    {
        ++underWay;
        const HttpResponse response = co_await Http::Send(HttpRequest::Get(std::move(url)));
        // Counted down before the answer is judged, so that a refused request does not keep Run
        // waiting either.
        --underWay;
        if (!response.IsOk()) Write("not delivered: " + response.Failure());
    }

    // std::endl flushes, so the lines written so far are in the file even if the program breaks
    // off.
    void Write(const std::string& line) { log << line << std::endl; }

    const std::string group;
    SolverSetting setting;
    std::ofstream log;
    double levelBegun = 0;
    SolverTally tally;
    int underWay = 0; // answers of the solvers' log
    static inline bool hasEnded = false;
};

// Counting goes on from -1, so RED is 0, YELLOW 1, BLUE 2, GREEN 3 and RAINBOW 4.
NAMED_ENUM(CharacterSelectMode, Recommend = -1, RED, YELLOW, BLUE, GREEN, RAINBOW)

/// By its name in capitals, or by its number.
std::optional<CharacterSelectMode> CharacterOf(const std::string& word)
{
    // "2" and "BLUE" both give BLUE. "7" is a number without a name and gives nothing, instead of
    // a value outside the enumeration.
    int number = 0;
    if (FromText(number, word))
        return NamesOf(CharacterSelectMode()).Find(number).empty() ? std::nullopt : std::optional(CharacterSelectMode(number));
    return ValueOf<CharacterSelectMode>(word);
}

// Expects capitals. Null means that the word names no event, and the caller goes on looking.
Ref<SolverHandler> TargetOf(std::string_view word)
{
    if (word == "DAILYEVENT") return New<DailyEventSolverHandler>();
    if (word == "CHALLENGE") return New<ChallengeLevelSolverHandler>();
    return nullptr;
}

/// A later word counts more than an earlier one, but of the events the first. Whoever is named comes along in an event's levels too, or his
/// name would be passed over in silence.
void ReadExtraParameter(const std::string& text)
{
    // Set first, so that a text that names no data set runs on the master set whatever was chosen
    // before. Each word is then put to all three tests: in "CHALLENGE BLUE" the first word picks
    // the handler and the second the character.
    DataSetManager::SetManualPostfix(DataSetManager::MasterSetName);
    Ref<SolverHandler> target;
    std::istringstream words(text);
    for (std::string word; words >> word;)
    {
        const std::string upper = SketchWords::Upper(word);
        const std::vector<std::string> sets = DataSetManager::Postfixes();
        if (std::ranges::find(sets, upper) != sets.end()) DataSetManager::SetManualPostfix(word);
        if (const auto character = CharacterOf(upper)) CheatData::CharacterOnSolver = int(*character);
        if (!target) target = TargetOf(upper);
    }
    SolverManager::SetSolverHandler(target ? target : New<SolverHandler>());
}

// Both arguments have to be there, or the handler does not apply. ReadExtraParameter comes before
// the run is made, so that the data set, the character and the solver's handler are in place when
// the constructor checks the levels.
const ListEntry solverRuns(EnvironmentArgumentHelper::Handlers, 10, []
{
    return EnvironmentArgumentHelper::Handler{[](const Arguments& arguments)
    { return arguments.contains("rungroup") && arguments.contains("levels"); }, [](const Arguments& arguments)
    {
        Q7NModule::FennixConsoleLogExtension::ConsoleLogger::Stop();
        ReadExtraParameter(EnvironmentArgumentHelper::Get<std::string>(arguments, "extraparameter", ""));
        New<LaunchedRun>(arguments)->Run().Start();
    }};
});

}

}
