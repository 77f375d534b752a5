/*
 * Keeps named settings in the shared database and a copy of them in memory, from which Get
 * answers. RefreshSettings reads the table, replaces the copy and announces the names that differ;
 * Set calls it at once, and a task calls it every half second to notice what other processes have
 * written. The sandbox part starts that task, and the commands at the end of the unnamed namespace
 * are thin callers of Set.
 */
#include "sandbox/Settings.h"

#include "engine/core/Clock.h"
#include "engine/core/Threads.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/Sandbox.h"

namespace Sandbox
{

using namespace Engine;

namespace
{

using SettingValues = std::map<std::string, std::string, std::less<>>;

std::mutex settingsMutex; // never held while the database is asked
// Empty until the first reading and after ForgetSettings, which is not the same as a map without
// settings.
std::optional<SettingValues> knownSettings;
Cancellation watchingSettings;

// The variable exists for its initializer, which hands in the table before the program's main
// function begins.
const bool hasSettingsTable = (Database::AddTables("CREATE TABLE IF NOT EXISTS settings (name TEXT PRIMARY KEY, value TEXT)"), true);

/// A sandbox that cannot be read has no settings; its servers say why when they are asked.
SettingValues ReadSettings()
{
    SettingValues values;
    try
    {
        for (const Row& row : Database::Run("SELECT name, value FROM settings")) values[row[0]] = row[1];
    }
    catch (const std::runtime_error&)
    {}
    return values;
}

void RefreshSettings()
{
    const SettingValues values = ReadSettings();
    std::vector<SettingValues::value_type> differences;
    {
        const std::lock_guard lock(settingsMutex);
        // Both maps are sorted by name, as this algorithm requires. A change from KR to US yields
        // two pairs, the old and the new, which the set of names below makes one. The first
        // reading has nothing to compare with and announces nothing.
        if (knownSettings) std::ranges::set_symmetric_difference(*knownSettings, values, std::back_inserter(differences));
        knownSettings = values;
    }
    std::set<std::string> names;
    for (const auto& [name, value] : differences) names.insert(name);
    // The lock is released by now, so a handler may call Get, which takes the same mutex.
    for (const std::string& name : names)
        if (Threads::IsMain()) Settings::OnChanged(name);
        else Threads::Post([name] { Settings::OnChanged(name); });
}

Task<> WatchSettings(Cancellation::Token token)
{
    while (true)
    {
        // The loop has no end of its own; the token is what stops it.
        co_await Frame.DelayRealTime(0.5, token);
        RefreshSettings();
    }
}

void ForgetSettings()
{
    watchingSettings.Renew();
    Database::Close();
    const std::lock_guard lock(settingsMutex);
    knownSettings.reset();
}

// Forgetting first closes the old file and drops the old copy, so a fresh start announces no
// differences, and it renews the cancellation before the new task takes its token. Order -100
// installs this ahead of parts with a higher order and removes it after them, so they can ask for
// settings throughout.
const Part settingsPart([]
{
    ForgetSettings();
    RefreshSettings();
    WatchSettings(watchingSettings.GetToken()).Start();
}, ForgetSettings, -100);

/// Two letters, brought into one case.
std::string LetterCode(const std::string& word, int (*toCase)(int))
{
    std::string code = word;
    // Through uint8_t, since the character functions are undefined for negative values. "kr"
    // becomes "KR" with toupper; "kor" is refused, quoted as it was typed.
    for (char& c : code) c = char(toCase(uint8_t(c)));
    if (code.size() != 2 || !std::ranges::all_of(code, [](uint8_t c) { return std::isalpha(c); }))
        throw std::invalid_argument(fmt::format("\"{}\" is no code of two letters", word));
    return code;
}

const Command showCommand("show", "", "lists what has been set", [](const Words&)
{
    std::string text = fmt::format("the sandbox in {}", Database::Folder().string());
    for (const Row& row : Database::Run("SELECT name, value FROM settings ORDER BY name")) text += fmt::format("\n{} = {}", row[0], row[1]);
    return text;
});

const Command resetCommand("reset", "", "takes all settings back; accounts and their data stay", [](const Words&)
{
    Database::Run("DELETE FROM settings");
    // Deleting the rows does not reach what other parts keep elsewhere, so they are called too.
    // The refresh then lets this program notice without waiting for the watcher.
    Settings::Reset.Run();
    RefreshSettings();
    return "nothing is set";
});

const Command countryCommand("country", "CODE", "moves the phone to a country: US, KR, DE", [](const Words& words)
{
    Settings::Set("country", LetterCode(words[0], std::toupper));
    return "the phone is in " + Settings::Country();
});

const Command languageCommand("language", "CODE", "sets the phone's language: en, ko, ja, es", [](const Words& words)
{
    Settings::Set("language", LetterCode(words[0], std::tolower));
    return "the phone speaks " + Settings::Get("language");
});

const Command offlineCommand("offline", "", "takes the phone's network away", [](const Words&)
{
    // Any text would do, as IsOffline asks only whether there is one; the online command removes
    // the row.
    Settings::Set("offline", "yes");
    return "the phone has no network";
});

const Command onlineCommand("online", "", "gives it back", [](const Words&)
{
    Settings::Set("offline", "");
    return "the phone has a network";
});

}

std::string Settings::Get(std::string_view name, std::string_view otherwise)
{
    std::unique_lock lock(settingsMutex);
    // The lock is let go because RefreshSettings takes it itself and asks the database. It is a
    // loop because another thread may forget the settings again before the lock is regained.
    while (!knownSettings)
    {
        lock.unlock();
        RefreshSettings();
        lock.lock();
    }
    const auto found = knownSettings->find(name);
    return found == knownSettings->end() ? std::string(otherwise) : found->second;
}

int64_t Settings::GetNumber(std::string_view name, int64_t otherwise)
{
    int64_t number = 0;
    return FromText(number, Get(name)) ? number : otherwise;
}

void Settings::MoveTo(const std::filesystem::path& folder)
{
    // The order matters: read from the old folder, close its file, change the variable, and only
    // then write, which opens the new one. Without the Close, Set would go on writing to the old
    // file. Settings already in the new folder stay unless one of the same name replaces them.
    const SettingValues values = ReadSettings();
    Database::Close();
    setenv("MARZIPAN_SANDBOX", folder.c_str(), true);
    for (const auto& [name, value] : values) Set(name, value);
}

void Settings::Set(std::string_view name, std::string_view value)
{
    // The name is the primary key, so REPLACE overwrites the former row. Unlike reading, a write
    // that the database refuses throws to the caller.
    if (value.empty()) Database::Run("DELETE FROM settings WHERE name = ?", {name});
    else Database::Run("INSERT OR REPLACE INTO settings VALUES (?, ?)", {name, value});
    // Lets a Get right after this see the new value. On the main thread OnChanged has run before
    // Set returns; from another thread it is posted. Setting the same value again announces
    // nothing.
    RefreshSettings();
}

}
