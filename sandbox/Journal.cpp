/*
 * Appends reports to text files, one line each, and reads them back. Add writes a time of fixed
 * width, a word without spaces and a JSON object; Read cuts the line at these same places, so the
 * two must change together. The reports command shows the last lines unparsed.
 */
#include "sandbox/Journal.h"

#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/WorldTime.h"

#include <fstream>

namespace Sandbox
{

namespace
{

// Its length is also that of the written time, 20 characters with the space at the end. Read uses
// it as the offset of the word, so a pattern whose output has another length would break it.
constexpr std::string_view journalTimePattern = "yyyy-MM-dd HH:mm:ss ";
constexpr uintmax_t largestJournal = 8 << 20; // then it becomes NAME.old.log

std::filesystem::path JournalFile(std::string_view name) { return Database::Folder() / "reports" / fmt::format("{}.log", name); }

std::vector<std::string> JournalLines(std::string_view name)
{
    std::vector<std::string> lines;
    std::ifstream file(JournalFile(name));
    for (std::string line; std::getline(file, line);) lines.push_back(line);
    return lines;
}

const Command reportsCommand("reports", "log-server|firebase|attribution|crashes|solver-log|driver [COUNT]",
                             "shows the latest that were reported there", [](const Words& words)
{
    if (!std::set<std::string>{Journal::LogServer, Journal::Firebase, Journal::Attribution, Journal::Crashes, Journal::SolverLog,
                               Journal::Driver}
             .contains(words[0]))
        throw std::invalid_argument("nothing is reported to " + words[0]);
    const std::vector<std::string> lines = JournalLines(words[0]);
    // 20 unless a count is given, and no more than there are: asked for 50 of 30 lines, it shows
    // 30. last() requires that limit.
    const size_t count = std::min(lines.size(), words.size() > 1 ? size_t(Command::Number(words[1])) : 20);
    std::string text;
    for (const std::string& line : std::span(lines).last(count)) text += line + '\n';
    return text + fmt::format("{} of {} in {}", count, lines.size(), JournalFile(words[0]).string());
});

}

void Journal::Add(std::string_view name, std::string_view what, const Engine::JsonObject& values)
{
    std::string word(what);
    // Read ends the word at the first space, so "level start" is written, and later read, as
    // "level_start". The unsigned type keeps the bytes of non-ASCII letters from counting as less
    // than a space.
    std::ranges::replace_if(word, [](unsigned char c) { return c <= ' '; }, '_');
    const std::string line = fmt::format("{}{} {}\n", WorldTime().ToString(journalTimePattern), word, Engine::WriteJson(values));

    const std::filesystem::path file = JournalFile(name);
    std::error_code failed;
    const uintmax_t size = std::filesystem::file_size(file, failed);
    // No size usually means no file yet, so its folder is made. A file that has outgrown the limit
    // is renamed over the previous .old.log, so one older generation is kept. The error code keeps
    // these calls from throwing into the game.
    if (failed) std::filesystem::create_directories(file.parent_path(), failed);
    else if (size > largestJournal) std::filesystem::rename(file, JournalFile(fmt::format("{}.old", name)), failed);
    std::ofstream(file, std::ios::app) << line;
}

std::vector<Journal::Entry> Journal::Read(std::string_view name)
{
    std::vector<Entry> entries;
    for (const std::string& line : JournalLines(name))
    {
        const size_t begin = journalTimePattern.size(), end = line.find(' ', begin);
        // Skips a line that was cut short. In "2026-03-04 12:00:01 level_start {…}" begin is 20
        // and end is 31; the space left before the brace does not matter to JSON.
        if (end != line.npos && line.ends_with('}'))
            entries.push_back({line.substr(begin, end - begin), Engine::ParseJson(line.substr(end)).as_object()});
    }
    return entries;
}

}
