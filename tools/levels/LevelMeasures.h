#pragma once

#include "game/levels/Difficulty.h"
#include "tools/levels/LevelPlayer.h"

/// Plays some levels many times, and prints what came of it. Levels that cannot be read and plays that break down are named in the log, and
/// after the printing each of these throws.
class LevelMeasures
{
public:
    /// A name is "all", "7" or "21-40" for pages of the book, or that of a file: a level's JSON text, or else a sketch. When the first is
    /// "001_DAILY/001_SEASON" or another set, it is that one's book.
    /// With 0 processes there is one for each core.
    LevelMeasures(std::vector<std::string> names, int plays, int processes);

    void PrintWins(); // a table: the wins of both players, and the careful one's moves left, stars, shuffles and dead ends
    void PrintMoves(); // with how many moves the careful player wins how often, and in brackets how often the careless one does then
    void PrintRates(); // the careful player's wins when new pieces match less or more readily
    void PrintPieces(); // what events and quests count in a level that the careful player wins: pieces by colour, boosters, merges, moves
    void PrintFindings(); // of the game's verifiers; an error throws
    void PrintSketches();

    // These two are for pages of the book, and write beside them.
    void DrawCurve();
    void RecordSeeds(); // keeps those that still win. Throws for a level that no seed of so many plays wins

private:
    struct Level
    {
        std::string name;
        int number = 0; // in the book
        Custom::Difficulty difficulty{};
        Custom::LevelPlayMode kind{};
        std::string text;
        std::optional<LoadedLevel> loaded;
    };

    struct Trial
    {
        LevelPlayer::Care care = LevelPlayer::Care::Careful;
        int moves = 0; // instead of the level's own
        int cascadingRate = LevelPlayer::UsualCascadingRate;
    };

    using Plays = std::vector<LevelPlayer::Result>;

    void Add(Level level, const std::function<std::string()>& read);

    /// By level, and then by trial.
    std::vector<std::vector<Plays>> Play(const std::vector<Trial>& trials);
    void ThrowIfBroken() const;

    std::string set;
    std::vector<Level> levels;
    int plays, processes, broken = 0;
};
