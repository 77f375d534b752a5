#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

struct sqlite3;

namespace Engine
{

/// The persistent key-value store. Values are read and written in memory; Save puts what changed on the disk at once,
/// and from then on nothing short of the disk itself can lose it.
class Store
{
public:
    /// The player's own. It saves itself once a second while something has changed, on pause and on quit.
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

    /// False, and said once, when the disk does not take it; then everything is tried again at the next Save.
    bool Save();

private:
    using Value = std::variant<std::monostate, int, float, std::string>; // the first is a deleted key that the disk still has

    void Set(std::string_view key, Value value);
    template <class T> const T* Find(std::string_view key) const;
    void Open();
    void Load();
    void SetAside();
    void Execute(const char* statement);

    std::filesystem::path file;
    sqlite3* database = nullptr;
    std::map<std::string, Value, std::less<>> values;
    std::map<std::string, Value, std::less<>> changed;
    bool hasComplained = false;
};

}
