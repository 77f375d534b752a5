#pragma once

#include "engine/core/Task.h"

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

struct sqlite3;

namespace Engine
{

/// What stands between a store and its file.
enum class StoreTrouble { None, InUse, Unreadable, Unwritable };

/// The persistent key-value store. Values are read and written in memory, and what changed reaches the file all together or not at
/// all. A file has one store at a time, and one that could not be read is never written.
class Store
{
public:
    /// The player's own. The frame is its transaction: it saves itself at the end of each, on pause and on quit.
    static Store& Main();

    explicit Store(std::filesystem::path file);
    ~Store();
    Store(const Store&) = delete;
    Store& operator=(const Store&) = delete;

    /// A value of another kind counts as absent.
    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    std::string GetString(std::string_view key, std::string_view otherwise = "") const;
    void SetInt(std::string_view key, int value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, value); }
    void SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

    bool HasKey(std::string_view key) const;
    void DeleteKey(std::string_view key);
    void DeleteAll();

    /// Ends with the next save, which for the player's store is the end of the frame. True: all that was changed until then outlives
    /// even a loss of power, and may be confirmed to the outside. False: the disk refuses it.
    Task<bool> WhenSaved() { return waiting->saved.Wait(); }

    /// From here on a kill cannot lose what changed. False, and said once, when the disk does not take it; then it is all tried again
    /// with the next. Not for the player's store: a save in the middle of a frame would cut its transaction in two.
    bool Save();
    long SaveCount() const { return saveCount; } // of those that wrote something

    StoreTrouble Trouble() const { return trouble; }
    bool WasRead() const { return database != nullptr; }
    bool WasDamaged() const { return wasDamaged; } // the file was set aside, and a new one has what could be read of it

    /// For a store that was not read: tries again. What was set meanwhile is forgotten when it works, for it rests on nothing.
    bool TryToRead();

    /// The part of a frame.
    static void SaveMain();

private:
    using Value = std::variant<std::monostate, int, float, std::string>; // the first is a deleted key that the disk still has
    using Values = std::map<std::string, Value, std::less<>>;
    struct Waiting : Object
    {
        Completion<bool> saved{*this};
    };

    void Set(std::string_view key, Value value);
    template <class T> const T* Find(std::string_view key) const;
    void Lock();
    void Open();
    void Load(Values& read);
    void SetAside();
    void Write();
    void Close();
    void Execute(const char* statement);
    void SetTrouble(StoreTrouble which, std::string_view reason);

    std::filesystem::path file;
    int lockFile = -1;
    sqlite3* database = nullptr;
    Values values, changed;
    StoreTrouble trouble = StoreTrouble::None;
    bool wasDamaged = false;
    long saveCount = 0;
    Ref<Waiting> waiting = New<Waiting>();
};

}
