/*
 * Turns the text files in which levels are sketched into the files the game reads. Add cuts a file
 * into pages by their headlines, and Read gathers the pages of one folder by number. Make derives
 * the levels and the tables about them, MakeSets the levels of the subfolders, both as texts by
 * path without writing anything. Print runs it all and writes what differs from the assets.
 */
#include "tools/levels/LevelBook.h"

#include "engine/store/Folders.h"
#include "game/boosters/characters/CharacterBoosterData.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "tools/levels/LevelSketch.h"
#include "tools/levels/SketchWords.h"

#include <regex>
#include <set>

namespace
{

constexpr int Nobody = -1, Duvav = 0, Zoduv = 3, Master = 4;

LevelBook::Page ReadHeadline(const std::string& line)
{
    // The number has one to five digits and no leading zero, and the idea may not be blank. "level
    // 30 hard: Two towers" gives 30, HARD and "Two towers"; without a mark the second group is
    // unmatched.
    static const std::regex form(R"(level ([1-9]\d{0,4})( hard| very hard)?: (\S.*))");
    std::smatch parts;
    if (!std::regex_match(line, parts, form))
        throw std::runtime_error(fmt::format("\"{}\" is not like \"level 30 hard: Its idea.\"", line));
    using Custom::Difficulty;
    const Difficulty difficulty = !parts[2].matched ? Difficulty{} : parts[2] == " hard" ? Difficulty::HARD : Difficulty::SUPER_HARD;
    return {.number = std::stoi(parts[1]), .difficulty = difficulty, .idea = parts[3]};
}

/// The words of a page's lines that begin so.
SketchWords::Words WordsAfter(const LevelBook::Page& page, std::string_view start)
{
    SketchWords::Words words;
    for (const std::string& line : SketchWords::Split(page.sketch, '\n'))
        if (line.starts_with(start)) std::ranges::copy(SketchWords::Split(line.substr(start.size())), std::back_inserter(words));
    return words;
}

/// He throws line pieces, so he would do such a goal by himself.
bool KeepsZoduvAway(const LevelBook::Page& page)
{
    return std::ranges::any_of(WordsAfter(page, "goal "), [](const std::string& word) { return word == "line" || word == "column"; });
}

/// -1 for a word that is no character's colour.
int WhoCollects(std::string_view word)
{
    using Custom::CustomColorIndex, Gildrake::ColorIndex;
    for (int color = 0; color < CustomColorIndex::Count; ++color)
        if (CustomColorIndex::ColorIndexToWord(ColorIndex(color)) == word)
            return CharacterBoosterTypeConvertExtension::ToBoosterIndex(ColorIndex(color));
    return -1;
}

/// A newcomer on his first level; else the one whom the page names, or who collects a goal's colour; else Duvav, whose flyers help
/// anywhere.
int CharacterFor(const LevelBook::Page& page)
{
    const std::map<int, int> unlockedAfter = CharacterBoosterData::UnlockLevelByIndex();
    // This comes before the page's own wish. With an unlock level of 20, level 21 is his.
    for (const auto& [character, level] : unlockedAfter)
        if (page.number == level + 1 && character != Master) return character;

    for (const std::string& word : page.suits.empty() ? WordsAfter(page, "goal ") : SketchWords::Words{page.suits})
    {
        const int character = WhoCollects(word);
        // Goal lines also hold words that are no colours; they are passed over.
        if (character < 0) continue;
        // The level at which he is unlocked is still too early: with 20, he can come from 21 on.
        if (page.number > unlockedAfter.at(character) && !(character == Zoduv && KeepsZoduvAway(page))) return character;
    }
    // A wish that cannot be met is an error, while goals that suit nobody fall through to the
    // default.
    if (!page.suits.empty()) throw std::runtime_error(fmt::format("{}: level {}: {} cannot come", page.file, page.number, page.suits));
    return Duvav;
}

std::string JsonOf(const LevelBook::Page& page)
{
    using Custom::Difficulty;
    // The sketch ends with a line break, so the mark gets a line of its own, and at the end it
    // shifts no line number in an error.
    const char* const mark = page.difficulty == Difficulty::HARD         ? "set difficulty hard=true"
                             : page.difficulty == Difficulty::SUPER_HARD ? "set difficulty veryHard=true"
                                                                         : "";
    try
    {
        return LevelSketch::ToJson(page.sketch + mark);
    }
    catch (const std::exception& error)
    {
        throw std::runtime_error(fmt::format("{}: level {}: {}", page.file, page.number, error.what()));
    }
}

// Doubled braces come out as single ones. The two {} take the level numbers and their entries, in
// the same order.
constexpr const char* RecommendationsForm = R"({{
  "recommendData": {{
    "keys": ["MASTER"],
    "values": [
      {{
        "keys": [{}],
        "values": [
          {}
        ]
      }}
    ]
  }}
}}
)";

}

LevelBook LevelBook::Read(const std::filesystem::path& assets, const std::string& set)
{
    LevelBook book;
    // Subfolders are not entered, so without a set the pages of the sets stay out.
    for (const auto& file : std::filesystem::directory_iterator(assets / SketchesPath / set))
        if (file.path().extension() == ".txt") book.Add(file.path().filename().string(), Engine::ReadFile(file.path()));
    return book;
}

void LevelBook::Add(const std::string& file, std::string_view text)
{
    std::string common; // what stands before the first page, and an empty line for each line since
    Page* page = nullptr;
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);)
    {
        if (line.starts_with("level "))
        {
            Page next = ReadHeadline(line);
            next.file = file;
            next.sketch = common + "\n";
            // The pages of files added earlier count too, so a number is unique in the whole book.
            if (pages.contains(next.number)) throw std::runtime_error(fmt::format("{}: level {} is there twice", file, next.number));
            // The pointer stays good, as a map does not move its elements.
            page = &(pages[next.number] = next);
        }
        else if (!page) common += line;
        else if (line.starts_with("suits "))
        {
            page->suits = line.substr(6);
            page->sketch += "\n";
        }
        else page->sketch += line + "\n";
        common += "\n";
    }
}

int LevelBook::MaxLevel() const
{
    // Pages 1, 2 and 4 give 2; without a page 1 it is 0.
    int last = 0;
    while (pages.contains(last + 1)) ++last;
    return last;
}

LevelBook::Files LevelBook::Make(std::string themeInfo) const
{
    Files files;
    std::vector<int> difficulties, advised, withoutZoduv;
    std::vector<std::string> advice;
    const int maxLevel = MaxLevel();
    for (const auto& [number, page] : pages)
    {
        files[fmt::format("levels/MASTER/000_NORMAL/000_NORMAL/{}.json", number)] = JsonOf(page);
        // Called before the levels after a gap are left out, so that a wrong wish on their pages
        // is reported too.
        const int character = CharacterFor(page);
        if (number > maxLevel) continue;
        // The list has no numbers: its first entry is level 1, which holds because up to maxLevel
        // no page is missing.
        difficulties.push_back(int(page.difficulty));
        if (KeepsZoduvAway(page)) withoutZoduv.push_back(number);
        // Duvav is the fallback, so until he is unlocked the table names nobody.
        const bool isAnybodyThere = number > CharacterBoosterData::UnlockLevelByIndex().at(Duvav);
        advised.push_back(number);
        advice.push_back(
            fmt::format(R"({{"oneBasedLevelIndex": {}, "recommendBoosterIndex": {}}})", number, isAnybodyThere ? character : Nobody));
    }
    files["levels/MASTER/LevelsDifficulty.txt"] = fmt::format("[{}]\n", fmt::join(difficulties, ", "));
    files["CharacterBoosterRecommendData.json"] =
        fmt::format(fmt::runtime(RecommendationsForm), fmt::join(advised, ", "), fmt::join(advice, ",\n          "));
    files["unavailable_zoduv_levels.txt"] = fmt::format("{}\n", fmt::join(withoutZoduv, ","));
    files[ThemeInfoPath] = std::regex_replace(themeInfo, std::regex(R"("MaxLevel": \d+)"), fmt::format(R"("MaxLevel": {})", maxLevel));
    return files;
}

LevelBook::Files LevelBook::MakeSets(const std::filesystem::path& assets)
{
    const auto sketches = assets / SketchesPath;
    // A set is any folder below the sketches that directly holds a text file. Its relative path
    // becomes the path of its levels, and several files in it count once.
    std::set<std::string> sets;
    for (const auto& file : std::filesystem::recursive_directory_iterator(sketches))
        if (file.path().extension() == ".txt" && file.path().parent_path() != sketches)
            sets.insert(file.path().parent_path().lexically_relative(sketches).string());
    Files files;
    for (const std::string& set : sets)
        for (const auto& [number, page] : Read(assets, set).pages)
            files[fmt::format("levels/MASTER/{}/{}.json", set, number)] = JsonOf(page);
    return files;
}

std::vector<std::string> LevelBook::Print(const std::filesystem::path& assets)
{
    std::vector<std::string> changed;
    // All texts are made before the first is written, so a broken sketch throws while the assets
    // are still untouched.
    Files files = Read(assets).Make(Engine::ReadFile(assets / ThemeInfoPath));
    files.merge(MakeSets(assets));
    for (const auto& [path, text] : files)
    {
        if (std::filesystem::exists(assets / path) && Engine::ReadFile(assets / path) == text) continue;
        Engine::WriteFile(assets / path, text);
        changed.push_back(path);
    }
    return changed;
}
