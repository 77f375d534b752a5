#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <functional>
#include <sstream>
#include <string>
#include <thread>
#include <vector>

#include <fmt/format.h>
#include <unistd.h>

/// What the build has drawn or rendered, by a key of all that went into it. Presets and work trees share one, also at the same time.
class AssetCache
{
public:
    explicit AssetCache(std::filesystem::path place) : folder(std::move(place))
    {
        std::error_code ignored;
        std::filesystem::create_directories(folder, ignored);
    }

    static std::string Key(std::string_view text)
    {
        uint64_t hash = 0xcbf29ce484222325;
        for (const char c : text) hash = (hash ^ uint8_t(c)) * 0x100000001b3;
        return fmt::format("{:016x}", hash);
    }

    /// Puts what has this key at the target; it is made only when nobody has made it before. Works without the cache too.
    void Provide(const std::string& key, const std::filesystem::path& target, const std::function<std::string()>& make) const
    {
        const std::filesystem::path kept = folder / key, draft = Draft(target);
        std::error_code error;
        if (std::filesystem::equivalent(kept, target, error)) return;
        if (Share(kept, draft)) return std::filesystem::rename(draft, target);
        Write(target, make());
        if (const std::filesystem::path next = Draft(kept); Share(target, next)) std::filesystem::rename(next, kept, error);
    }

    /// Drops what is a month old and in no build.
    void Tidy() const
    {
        const auto old = std::filesystem::file_time_type::clock::now() - std::chrono::days(30);
        std::error_code ignored;
        for (const auto& entry : std::filesystem::directory_iterator(folder, ignored))
            if (entry.hard_link_count(ignored) == 1 && entry.last_write_time(ignored) < old) std::filesystem::remove(entry.path(), ignored);
    }

    static std::string Read(const std::filesystem::path& path)
    {
        std::ifstream file(path, std::ios::binary);
        std::ostringstream text;
        text << file.rdbuf();
        if (!file) throw std::runtime_error(fmt::format("{} cannot be read", path.string()));
        return text.str();
    }

    static void Write(const std::filesystem::path& path, std::string_view bytes)
    {
        const std::filesystem::path draft = Draft(path);
        std::ofstream file(draft, std::ios::binary);
        file.write(bytes.data(), std::streamsize(bytes.size()));
        file.close();
        if (!file) throw std::runtime_error(fmt::format("{} cannot be written", path.string()));
        std::filesystem::rename(draft, path);
    }

private:
    static std::filesystem::path Draft(const std::filesystem::path& path)
    {
        static std::atomic<int> count;
        return fmt::format("{}.new{}-{}", path.string(), getpid(), ++count);
    }

    static bool Share(const std::filesystem::path& from, const std::filesystem::path& to)
    {
        std::error_code error;
        std::filesystem::create_hard_link(from, to, error);
        return !error || std::filesystem::copy_file(from, to, error);
    }

    std::filesystem::path folder;
};

/// Does the work for each of the files on a few threads, and says what went wrong with which. False when something did.
inline bool ForEachFile(const std::vector<std::filesystem::path>& files, const std::function<void(size_t)>& work)
{
    std::atomic<size_t> next = 0;
    std::atomic<bool> isFine = true;
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&]
        {
            for (size_t index; (index = next++) < files.size();)
            {
                try
                {
                    work(index);
                }
                catch (const std::exception& error)
                {
                    isFine = false;
                    fmt::print(stderr, "{}: error: {}\n", files[index].string(), error.what());
                }
            }
        });
    threads.clear();
    return isFine;
}
