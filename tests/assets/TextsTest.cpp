/*
 * Compares the string tables with each other and with the places that use their keys: templates,
 * source code and the tutorial's data. RowsOfAllTables reads the tables and checks their headings
 * on the way, and KeysOfAllTables reduces them to a set for the look-ups. The source code and the
 * lessons are searched as plain text, so those searches depend on how the calls and the JSON are
 * written.
 */
#include <gtest/gtest.h>

#include "engine/scene/Template.h"
#include "engine/store/Folders.h"
#include "engine/text/Text.h"
#include "foundation/localization/LocalizedComponents.h"
#include "game/app/LocalizationMediator.h"

#include <regex>

using namespace Engine;
using namespace Q7NModule::Localization;

namespace
{

struct Row
{
    std::string path;
    LocalizationStringInfo info;
};

// The order counts: a table's first row must list the languages in just this order, and the values
// of the other rows follow it.
std::vector<std::string> NamesOfLanguages()
{
    std::vector<std::string> names;
    for (const DeviceLanguage language : LocalizationMediator::SupportedLanguages()) names.push_back(NameOf(language));
    return names;
}

std::vector<Row> RowsOfAllTables()
{
    std::vector<Row> all;
    for (const std::string& path : Resources::List("Localization"))
    {
        if (!path.ends_with(".json")) continue;
        std::vector<LocalizationStringInfo> rows;
        EXPECT_NO_THROW(FromJson(rows, ParseJson(*Resources::ReadBytes(path)))) << path;
        // The test for an empty table comes first, since rows[0] would not exist. A table that
        // cannot be parsed is reported, and the loop goes on to the next file.
        EXPECT_TRUE(!rows.empty() && rows[0].key == "Language" && rows[0].values == NamesOfLanguages())
            << path << " begins with the game's languages: " << fmt::format("{}", fmt::join(NamesOfLanguages(), ", "));
        for (LocalizationStringInfo& row : rows)
            if (&row != &rows[0]) all.push_back({path, std::move(row)});
    }
    return all;
}

std::set<std::string> KeysOfAllTables()
{
    std::set<std::string> keys;
    for (const Row& row : RowsOfAllTables()) keys.insert(row.info.key);
    return keys;
}

/// Where values go: {0} and [level].
std::set<std::string> PlacesOf(const std::string& text)
{
    // The closing brace is left out, so "{0}" and "{0:N0}" both give "{0" and a translation may
    // format a value in its own way. The tag [newline] is no value and is passed over.
    static const std::regex place(R"(\{\d+|\[(?!newline)[a-z_]+\])");
    if (text.find_first_of("{[") == text.npos) return {};
    return {std::sregex_token_iterator(text.begin(), text.end(), place), {}};
}

/// Numbers, signs and single letters ("x2", "+5", "00:30", "?") read the same in every language.
bool HasWords(std::string_view text)
{
    int letters = 0;
    bool isInTag = false;
    for (size_t at = 0; at < text.size();)
    {
        const char32_t character = NextCharacter(text, at);
        if (character == '<' || character == '>') isInTag = character == '<';
        // Counts ASCII letters in a row outside tags. "x2" goes 1, 0 and has no word; "<b>OK"
        // skips the tag, then goes 1, 2 and has one. The test for 128 must come before isalpha,
        // which is undefined for larger values.
        letters = !isInTag && character < 128 && std::isalpha(int(character)) ? letters + 1 : 0;
        if (letters > 1 || character >= 0x3040) return true;
    }
    return false;
}

void CheckTexts(const Node& node, const std::string& path, const std::set<std::string>& keys)
{
    const auto expectKnown = [&](const std::string& key)
    { EXPECT_TRUE(key.empty() || keys.contains(key)) << path << ": " << node.Path() << ": no string table has \"" << key << '"'; };
    if (const Text* text = node.Get<Text>())
    {
        expectKnown(text->Key());
        EXPECT_FALSE(HasWords(text->GetText()))
            << path << ": " << node.Path() << ": \"" << text->GetText() << "\" belongs in a string table";
    }
    // NoKey is let through, as no table needs to have it.
    if (const auto* text = node.Get<LocalizationText>(); text && text->Key() != LocalizationText::NoKey) expectKnown(text->Key());
    if (const auto* image = node.Get<LocalizationImage>()) expectKnown(image->Key());
    for (const Ref<Node>& child : node.Children()) CheckTexts(*child, path, keys);
}

}

TEST(Templates, TablesHaveEachKeyOnceAndInAllLanguages)
{
    std::map<std::string, std::string> homes;
    for (const auto& [path, row] : RowsOfAllTables())
    {
        SCOPED_TRACE(path + ": " + row.key);
        // emplace keeps the first entry of a key, so home->second names the file that had it
        // before.
        const auto [home, isNew] = homes.emplace(row.key, path);
        EXPECT_TRUE(isNew) << home->second << " has this key too";
        EXPECT_EQ(row.values.size(), NamesOfLanguages().size());
        for (const std::string& text : row.values)
        {
            EXPECT_FALSE(text.empty());
            // Sets are compared, so a translation may change the order of the values or repeat
            // one, but not drop or add one.
            EXPECT_EQ(PlacesOf(text), PlacesOf(row.values[0])) << text;
        }
    }
}

// What developers read, below templates/tools, is not translated.
TEST(Templates, TakeTheirWordsFromTheTables)
{
    const std::set<std::string> keys = KeysOfAllTables();
    for (const auto& [name, path] : Template::All())
        if (const Ref<Template> loaded = Template::Named(name); loaded && !path.starts_with("templates/tools/"))
            CheckTexts(loaded->Prototype(), path, keys);
}

TEST(Templates, KeysThatTheCodeNamesAreInTheTables)
{
    const std::set<std::string> keys = KeysOfAllTables();
    int found = 0;
    for (const char* folder : {"ui_framework", "platform", "game", "tools"})
    {
        // With an error code, a folder that does not exist gives an empty loop instead of an
        // exception.
        std::error_code absent;
        for (const auto& file : std::filesystem::recursive_directory_iterator(Folders::Program() / folder, absent))
        {
            const std::string code = file.is_regular_file() ? ReadFile(file.path()) : "";
            for (const std::string_view call : {"Localized(\"", "->SetKey(\"", "LocalizationHelper::GetString(\""})
                for (size_t at = code.find(call); at != code.npos; at = code.find(call, at + 1))
                {
                    const size_t first = at + call.size(), end = code.find('"', first);
                    // In Localized("Ok") a bracket follows the closing quote, so "Ok" is a whole
                    // key and is looked up. In Localized("Shop_" + name) a space follows, and the
                    // part is skipped.
                    if (code[end + 1] != ')' && code[end + 1] != ',') continue; // the beginning of a key that is put together
                    ++found;
                    const std::string key = code.substr(first, end - first);
                    EXPECT_TRUE(keys.contains(key)) << file.path() << ": no string table has \"" << key << '"';
                }
        }
    }
    EXPECT_GT(found, 0);
}

TEST(Templates, LessonsHaveTheirWordsInTheTables)
{
    const std::set<std::string> keys = KeysOfAllTables();
    // Finds a description only with exactly one space after the colon. If the file were laid out
    // otherwise, none would be found, and the check for an empty list would tell.
    static const std::regex description(R"x("description": "([^"]*)")x");
    const std::string lessons = Resources::ReadBytes("levels/Tutorial/TutorialDataMaster.json").value();
    const std::vector<std::string> named{std::sregex_token_iterator(lessons.begin(), lessons.end(), description, 1), {}};
    EXPECT_FALSE(named.empty());
    for (const std::string& key : named) EXPECT_TRUE(keys.contains(key)) << "no string table has \"" << key << '"';
}
