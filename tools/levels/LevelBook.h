#pragma once

#include "game/levels/Difficulty.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

/// The game's levels as they are drawn: a file for each episode in assets/levels/sketches/, with a page for each level.
///
///     W = waffle durability=2                   letters that stand before the first level hold for the whole file
///
///     level 30 hard: Two towers, and only the inner sides can be reached.          or very hard, or nothing
///     suits blue                                the character to recommend, where it is not that of a goal's colour
///     moves 24                                  and all else that LevelSketch.h knows
class LevelBook
{
public:
    struct Page
    {
        int number = 0;
        Custom::Difficulty difficulty{};
        std::string idea;
        std::string suits; // a colour, or empty
        std::string file;
        std::string sketch; // each line where it stands in the file, so that an error names the right one
    };

    /// Texts by their paths below the assets.
    using Files = std::map<std::string, std::string>;

    /// That of the map; or that of an event or a mini game, whose pages lie in a folder that is named like their set and its package, such
    /// as "001_DAILY/001_SEASON".
    static LevelBook Read(const std::filesystem::path& assets, const std::string& set = "");

    /// Throws for a page that has no number, no idea, or the number of another.
    void Add(const std::string& file, std::string_view text);

    const std::map<int, Page>& Pages() const { return pages; }

    /// The game ends before the first level that is not drawn.
    int MaxLevel() const;

    /// All that follows from the pages: the levels, which of them are hard, who suits them and who must stay away, and the episodes'
    /// table with its last level. Throws for a sketch that is none.
    Files Make(std::string themeInfo) const;

    /// The levels of all such sets. Nothing else follows from them.
    static Files MakeSets(const std::filesystem::path& assets);

    /// Brings the assets up to date, and tells which files were not.
    static std::vector<std::string> Print(const std::filesystem::path& assets);

    static constexpr const char *SketchesPath = "levels/sketches", *ThemeInfoPath = "levels/MASTER/ThemeInfo.asset";

private:
    std::map<int, Page> pages;
};
