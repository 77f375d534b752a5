#pragma once

#include "engine/core/Object.h"
#include "engine/core/Task.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace Engine
{

/// Something that was loaded from a file and is shared by all who use it.
class Asset : public Object
{
public:
    const std::string& Path() const { return path; }

private:
    friend class Resources;
    friend class AssetBundle;
    std::string path;
};

/// A text or data file as it is.
class TextAsset final : public Asset
{
public:
    static constexpr std::string_view Endings[] = {"", ".json", ".txt", ".csv", ".bytes", ".xml"};
    static Ref<TextAsset> Read(std::string bytes, const std::string& path);
    std::string text;
};

/// A place where files are looked up by their path.
class ResourceSource : public Object
{
public:
    virtual bool Has(std::string_view path) const = 0;
    virtual std::optional<std::string> Read(std::string_view path) const = 0;
    virtual std::vector<std::string> List(std::string_view folder) const = 0;
    virtual std::string Name() const = 0;
};

/// Loose files below a folder.
class FolderSource final : public ResourceSource
{
public:
    explicit FolderSource(std::filesystem::path folder) : folder(std::move(folder)) {}
    bool Has(std::string_view path) const override;
    std::optional<std::string> Read(std::string_view path) const override;
    std::vector<std::string> List(std::string_view folder) const override;
    std::string Name() const override { return folder.string(); }

private:
    std::filesystem::path folder;
};

/// Many files in one, each compressed and with a checksum.
class PackSource final : public ResourceSource
{
public:
    explicit PackSource(std::filesystem::path file); // throws std::runtime_error, naming the file, when it is no pack
    bool Has(std::string_view path) const override;
    std::optional<std::string> Read(std::string_view path) const override;
    std::vector<std::string> List(std::string_view folder) const override;
    std::string Name() const override { return file.string(); }

    static void Write(const std::filesystem::path& file, const std::map<std::string, std::string>& contents);

private:
    struct Entry
    {
        uint32_t offset, packed, size, checksum;
    };
    std::filesystem::path file;
    std::string bytes;
    std::map<std::string, Entry, std::less<>> entries;
};

/// Finds every file of the game by the path that the code names: in downloads first, then in shipped packs, then in loose files.
class Resources
{
public:
    enum class Priority { Downloaded, Pack, Loose };
    static void Add(Ref<ResourceSource> source, Priority priority);
    static void Remove(const ResourceSource& source);
    static int Version(); // another number after each of these

    static bool Exists(std::string_view path);
    static std::optional<std::string> ReadBytes(std::string_view path);
    static std::vector<std::string> List(std::string_view folder); // sorted, with their folder

    /// The asset at this path, whose ending may be left out; loaded once and kept while somebody uses it.
    /// Empty when there is none; a damaged one is reported with its path and counts as none.
    template <class T> static Ref<T> Load(std::string_view path)
    {
        return Ref<T>(static_cast<T*>(Load(typeid(T), path, T::Endings, [](std::string bytes, const std::string& where) -> Ref<Asset>
        {
            return T::Read(std::move(bytes), where);
        }).Get()));
    }

    /// The same without holding up the frame: the file is read on another thread.
    template <class T> static Task<Ref<T>> LoadAsync(std::string path)
    {
        co_await Prefetch(path, T::Endings);
        co_return Load<T>(path);
    }

    static std::string ReadText(std::string_view path); // empty when there is none

    /// Lets go of every asset that nobody uses.
    static void UnloadUnused();
    static void Forget(std::string_view path); // the next load reads it again
    static int LoadedCount();

private:
    using Reader = Ref<Asset> (*)(std::string bytes, const std::string& path);
    static Ref<Asset> Load(std::type_index type, std::string_view path, std::span<const std::string_view> endings, Reader read);
    static Task<> Prefetch(std::string path, std::span<const std::string_view> endings);
};

}
