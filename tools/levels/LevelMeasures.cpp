/*
 * Measures levels by having them played automatically many times. The constructor finds the levels
 * by name and loads them, Play spreads the plays over several processes, and each public method
 * turns the results into a table, a drawing or a list of seeds. A level that cannot be read or a
 * play that breaks down is logged and counted in one shared number, and the work goes on.
 * ThrowIfBroken reports that number, mostly after the output, so that the rest can still be seen.
 */
#include "tools/levels/LevelMeasures.h"

#include "engine/store/Folders.h"
#include "game/levels/ThemeInfo.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/play/EditGameController.h"
#include "match3/play/ScoreTables.h"
#include "tools/editor/LevelFile.h"
#include "tools/levels/LevelBook.h"
#include "tools/levels/LevelSketch.h"
#include "tools/levels/Processes.h"
#include "tools/levels/WinCurve.h"
#include "tools/levels/WinningSeeds.h"

using namespace Engine;

using Care = LevelPlayer::Care;

/// Of the plays, in percent: those that were won with at least so many moves left.
static int ShareOfWins(const std::vector<LevelPlayer::Result>& plays, int movesLeft = 0)
{
    // Rounded down: 2 of 3 plays are 66. There has to be at least one play, which the
    // constructor's check and the filling in of failed plays ensure.
    const auto won = std::ranges::count_if(plays, [&](const auto& play) { return play.isWon && play.movesLeft >= movesLeft; });
    return int(won * 100 / std::ssize(plays));
}

LevelMeasures::LevelMeasures(std::vector<std::string> names, int plays, int processes) : plays(plays), processes(processes)
{
    if (plays < 1) throw std::invalid_argument("the number of plays comes before the levels");
    // The first name may be a folder of sketches; then the names after it are looked up in that
    // set, and none means all of it.
    if (!names.empty() && std::filesystem::is_directory(Folders::Assets() / LevelBook::SketchesPath / names[0]))
    {
        set = names[0];
        names.erase(names.begin());
    }
    if (names.empty()) names = {"all"};
    const LevelBook book = LevelBook::Read(Folders::Assets(), set);
    for (const std::string& name : names)
    {
        const std::filesystem::path file = name;
        // Anything but digits and dashes is taken for the path of a file.
        if (name != "all" && name.find_first_not_of("0123456789-") != name.npos)
        {
            Add({.name = file.stem(), .kind = Custom::LevelFile::KindOf(std::filesystem::absolute(file).string())},
                [&] { return LevelSketch::FileToJson(file); });
            continue;
        }
        const int first = name == "all" ? 1 : std::stoi(name);
        // For "12-15", stoi stops at the dash and gives 12, and the rest gives 15. In "12" no dash
        // is found, npos + 1 wraps to 0, and the whole name is read again, so both ends are 12.
        const int last = name == "all" ? std::numeric_limits<int>::max() : std::stoi(name.substr(name.find('-') + 1));
        // A reversed range such as "15-12" shrinks to level 15. Numbers missing within a range are
        // passed over; it is an error only if none is there.
        const auto begin = book.Pages().lower_bound(first), end = book.Pages().upper_bound(std::max(first, last));
        if (begin == end) throw std::invalid_argument(fmt::format("the book has no level {}", name));
        // The function is called before Add returns, so it may refer to the page of the local
        // book.
        for (const auto& [number, page] : std::ranges::subrange(begin, end))
            Add({std::to_string(number), number, page.difficulty, Custom::LevelFile::KindOf(set)},
                [&] { return LevelSketch::ToJson(page.sketch); });
    }
    if (levels.empty()) ThrowIfBroken(); // nothing is left to print
}

// The level joins the list only when it has been both read and loaded, so the methods below can
// use its text and its loaded form without asking.
void LevelMeasures::Add(Level level, const std::function<std::string()>& read)
{
    try
    {
        level.text = read();
        level.loaded = LoadedLevel(level.text);
        levels.push_back(level);
    }
    catch (const std::exception& error)
    {
        Log::Error(fmt::format("{}: {}", level.name, error.what()));
        ++broken;
    }
}

std::vector<std::vector<LevelMeasures::Plays>> LevelMeasures::Play(const std::vector<Trial>& trials)
{
    std::vector<LevelPlayer> players;
    for (const Trial& trial : trials) players.emplace_back(Custom::CustomGameInitializer::Initializer(), trial.cascadingRate);
    // Jobs are numbered by level, then trial, then seed. With 100 plays and 2 trials, job 250 is
    // level 1, trial 0, seed 51. Seeds start at 1 and are the same for all levels and trials, so
    // the columns of a table compare like with like.
    const auto levelOf = [&](int job) { return size_t(job / plays) / trials.size(); };
    const auto trialOf = [&](int job) { return size_t(job / plays) % trials.size(); };
    const auto seedOf = [&](int job) { return job % plays + 1; };

    const auto results = Processes::Run(int(levels.size() * trials.size()) * plays, processes, [&](int job)
    {
        const Trial& trial = trials[trialOf(job)];
        return players[trialOf(job)].Play(*levels[levelOf(job)].loaded, trial.care, seedOf(job), trial.moves);
    });

    std::vector all(levels.size(), std::vector<Plays>(trials.size()));
    // The results stand in the order of the jobs, so the position tells which play it was.
    for (int job = 0; const std::optional<LevelPlayer::Result>& result : results)
    {
        if (!result) Log::Error(fmt::format("{}: the play with seed {} broke down", levels[levelOf(job)].name, seedOf(job)));
        broken += !result;
        // A failed play is replaced by an empty result, which keeps each list at the full number
        // of plays, by which the shares are divided.
        all[levelOf(job)][trialOf(job)].push_back(result.value_or(LevelPlayer::Result()));
        ++job;
    }
    return all;
}

void LevelMeasures::ThrowIfBroken() const
{
    if (broken > 0) throw std::runtime_error(fmt::format("{} plays broke down and count as lost, or levels could not be read", broken));
}

void LevelMeasures::PrintWins()
{
    // The order of the trials is the second index below: 0 is careful, 1 careless.
    const auto all = Play({{Care::Careful}, {Care::Careless}});
    fmt::print("| level | careful | careless | moves left | stars | shuffles | stuck |\n|---|---|---|---|---|---|---|\n");
    for (size_t i = 0; i < levels.size(); ++i)
    {
        float won = 0, movesLeft = 0, stars = 0;
        for (const LevelPlayer::Result& play : all[i][0] | std::views::filter(&LevelPlayer::Result::isWon))
        {
            ++won;
            movesLeft += float(play.movesLeft);
            stars += float(play.stars);
        }
        // Moves left and stars are averaged over the won plays. Without a win both sums are 0, and
        // dividing by 1 prints 0.0.
        won = std::max(won, 1.f);
        int shuffles = 0;
        // Shuffles and stuck plays are taken from all careful plays, lost ones included.
        for (const LevelPlayer::Result& play : all[i][0]) shuffles += play.shuffles;
        const auto stuck = std::ranges::count_if(all[i][0], &LevelPlayer::Result::isStuck);
        fmt::print("| {} | {} % | {} % | {:.1f} | {:.1f} | {:.1f} | {} % |\n", levels[i].name, ShareOfWins(all[i][0]),
                   ShareOfWins(all[i][1]), movesLeft / won, stars / won, float(shuffles) / float(plays), stuck * 100 / plays);
    }
    ThrowIfBroken();
}

void LevelMeasures::PrintMoves()
{
    constexpr int Patience = 80; // nobody goes on for more moves
    // One series of plays with a generous limit serves for all smaller ones: a win within 25 moves
    // is one with at least 80 - 25 = 55 left. So nothing has to be played again for another number
    // of moves.
    const auto all = Play({{Care::Careful, Patience}, {Care::Careless, Patience}});
    fmt::print("| level | careful 25 % | 40 % | 60 % | 75 % | 90 % | careless 80 % |\n|---|---|---|---|---|---|---|\n");
    for (size_t i = 0; i < levels.size(); ++i)
    {
        const auto careful = [&](int moves) { return ShareOfWins(all[i][0], Patience - moves); };
        const auto careless = [&](int moves) { return ShareOfWins(all[i][1], Patience - moves); };
        const auto movesFor = [](const auto& share, int wanted)
        {
            // The share can only grow with the moves, so the first number that reaches it is the
            // smallest. The search also ends at Patience without having reached it, which is why
            // the callers compare once more and print "never".
            int moves = 1;
            while (moves < Patience && share(moves) < wanted) ++moves;
            return moves;
        };
        fmt::print("| {} |", levels[i].name);
        // Beside the moves that careful play needs stands the share that careless play wins with
        // as many.
        for (const int wanted : {25, 40, 60, 75, 90})
            if (const int moves = movesFor(careful, wanted); careful(moves) < wanted) fmt::print(" never |");
            else fmt::print(" {} ({} %) |", moves, careless(moves));
        if (const int moves = movesFor(careless, 80); careless(moves) < 80) fmt::print(" never |\n");
        else fmt::print(" {} |\n", moves);
    }
    ThrowIfBroken();
}

void LevelMeasures::PrintRates()
{
    std::vector<Trial> trials;
    // The trials differ in nothing but the rate, which is handed to the player when Play makes it.
    for (const int rate : {10, 25, 40, 55, 70}) trials.push_back({.cascadingRate = rate});
    const auto all = Play(trials);
    for (size_t i = 0; i < levels.size(); ++i)
    {
        fmt::print("{}:", levels[i].name);
        for (size_t t = 0; t < trials.size(); ++t) fmt::print("  {}: {} %", trials[t].cascadingRate, ShareOfWins(all[i][t]));
        fmt::print("\n");
    }
    ThrowIfBroken();
}

using Counts = std::vector<std::pair<std::string, int>>;

// The names come in the same order for every play, as Sum adds the counts up by position and keeps
// the names of the first.
static Counts CountsOf(const LevelPlayer::Result& play)
{
    using Custom::CustomColorIndex;
    Counts counts;
    for (int color = 0; color < CustomColorIndex::Count; ++color)
        counts.emplace_back(CustomColorIndex::ColorIndexToWord(Gildrake::ColorIndex(color)), play.hitPieces[size_t(color)]);
    const auto [lines, bombs, rainbows] = play.madeBoosters;
    const auto [twoLines, twoBombs, lineAndBomb] = play.mergedBoosters;
    counts.insert(counts.end(), {{"lines", lines},
                                 {"bombs", bombs},
                                 {"rainbows", rainbows},
                                 {"line+line", twoLines},
                                 {"bomb+bomb", twoBombs},
                                 {"line+bomb", lineAndBomb},
                                 {"moves left", play.movesLeft}});
    return counts;
}

void LevelMeasures::PrintPieces()
{
    struct Sum
    {
        Counts counts;
        int wins = 0;
        void Add(const Counts& more, int moreWins)
        {
            // A level without a win has no counts; adding it to the total changes nothing.
            if (counts.empty()) counts = more;
            else
                for (size_t i = 0; i < more.size(); ++i) counts[i].second += more[i].second;
            wins += moreWins;
        }
    };
    const auto print = [&](const std::string& level, const Sum& sum)
    {
        // The counts are divided by the wins, so without any there is no average to print.
        if (sum.wins == 0) return;
        fmt::print("{}:", level);
        for (const auto& [name, count] : sum.counts) fmt::print("  {} {:.1f}", name, float(count) / float(sum.wins));
        fmt::print("\n");
    };
    const auto all = Play({{Care::Careful}});
    Sum total;
    for (size_t i = 0; i < levels.size(); ++i)
    {
        Sum level;
        for (const LevelPlayer::Result& play : all[i][0] | std::views::filter(&LevelPlayer::Result::isWon)) level.Add(CountsOf(play), 1);
        print(levels[i].name, level);
        // Sums are added and not averages, so a level with 90 wins weighs nine times as much in
        // the last line as one with 10.
        total.Add(level.counts, level.wins);
    }
    print("all", total);
    ThrowIfBroken();
}

void LevelMeasures::PrintFindings()
{
    const LevelPlayer player(Custom::CustomGameInitializer::Initializer());
    Gildrake::AllLevelVerifyResult findings;
    // The position in the list is given as the level's index, and by it the findings are traced
    // back to a name.
    for (size_t i = 0; i < levels.size(); ++i) player.Verify(levels[i].text, int(i), findings, levels[i].kind);
    for (const auto& [verifier, byLevel] : findings.outputData)
        for (const auto& [i, messages] : byLevel)
            for (const std::string& message : messages) fmt::print("{}: {}: {}\n", levels[size_t(i)].name, verifier, message);
    const int lastOfEpisodes = Custom::ThemeInfo::Read(ReadFile(Folders::Assets() / LevelBook::ThemeInfoPath)).CalculateMaxLevel();
    for (const Level& level : levels)
    {
        // The episodes' table covers the map alone, so the levels of a set are not held against
        // it.
        if (!set.empty() || level.number <= lastOfEpisodes) continue;
        fmt::print("{}: belongs to no episode: {} gives them {} levels\n", level.name, LevelBook::ThemeInfoPath, lastOfEpisodes);
        // Counted among the verifiers' errors, so that it too makes the run fail at the end.
        ++findings.errorCount;
    }
    fmt::print("{} levels, {} errors, {} warnings\n", levels.size(), findings.errorCount, findings.warningCount);
    ThrowIfBroken();
    if (findings.errorCount > 0) throw std::runtime_error("not all levels have passed");
}

void LevelMeasures::PrintSketches()
{
    Custom::LoadScoreTables(); // a level's points are counted when it is read
    for (const Level& level : levels)
    {
        const auto board = New<Gildrake::EditGameController>(Custom::CustomGameInitializer::Initializer(), nullptr);
        LevelPlayer::Load(*board, level.text);
        // Drawn from the loaded board and not copied from the book, so a level given as a file is
        // printed as a sketch as well.
        fmt::print("{}", LevelSketch::Of(*board));
    }
    ThrowIfBroken();
}

void LevelMeasures::DrawCurve()
{
    const auto all = Play({{Care::Careful}, {Care::Careless}});
    // Before the drawing, unlike in the tables: a curve with failed plays must not replace the
    // file.
    ThrowIfBroken();
    std::vector<WinCurve::Point> points;
    for (size_t i = 0; i < levels.size(); ++i)
        points.push_back({levels[i].number, levels[i].difficulty, ShareOfWins(all[i][0]), ShareOfWins(all[i][1])});
    WriteFile(Folders::Assets() / "levels/curve.svg", WinCurve::ToSvg(points, plays));
}

void LevelMeasures::RecordSeeds()
{
    const LevelPlayer player(Custom::CustomGameInitializer::Initializer());
    const std::map<int, int> recorded = WinningSeeds::Read(Folders::Assets(), set);
    const auto found = Processes::Run(int(levels.size()), processes, [&](int job)
    {
        const Level& level = levels[size_t(job)];
        const auto wins = [&](int seed) { return player.Play(*level.loaded, Care::Careful, seed).isWon; };
        // A recorded seed stays as long as it still wins, so the file changes only where it has
        // to. Otherwise the lowest winning seed is taken, and the number of plays is the last one
        // tried.
        if (recorded.contains(level.number) && wins(recorded.at(level.number))) return recorded.at(level.number);
        for (int seed = 1; seed <= plays; ++seed)
            if (wins(seed)) return seed;
        throw std::runtime_error(fmt::format("level {} was never won", level.number));
    });

    std::map<int, int> seeds;
    // A job that threw has no result; its level gets no seed here and is counted as broken.
    for (size_t i = 0; i < levels.size(); ++i)
        if (found[i]) seeds[levels[i].number] = *found[i];
        else ++broken;
    // Written before the check, so that the seeds that were found are not lost to one level
    // without any.
    WinningSeeds::Write(Folders::Assets(), seeds, set);
    ThrowIfBroken();
}
