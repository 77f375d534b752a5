/*
 * Looks files up in an ordered list of sources, turns their bytes into typed assets and keeps
 * these on one shelf, so that the next request for the same type and path gets the same object.
 * Sources here are folders or packs, and the pack format is both read and written below. Load
 * tries the endings in turn, and takes bytes that Prefetch has left or asks the sources from front
 * to back. The shelf has no lock, so the reading that Prefetch sends to another thread gets plain
 * source pointers and leaves the shelf alone.
 */
#include "engine/resources/Resources.h"

#include "engine/core/Log.h"
#include "engine/core/Threads.h"
#include "engine/store/Folders.h"

#include <zlib.h>

namespace Engine
{

namespace
{

struct Mounted
{
    Ref<ResourceSource> source;
    Resources::Priority priority;
};

struct Shelf
{
    // Sorted by priority, Downloaded first: Add searches it by halves, and ReadBytes stops at the
    // first source that answers.
    std::vector<Mounted> sources;
    // The key holds the path as it was asked for, so "a" and "a.json" are two entries even when
    // one file serves both.
    std::map<std::pair<std::type_index, std::string>, Ref<Asset>> assets;
    // Bytes that Prefetch left under the path as asked for. The next Load of that path takes them
    // out, whatever its type.
    std::map<std::string, std::string> prefetched;
    int version = 0;

    Shelf()
    {
        // Both are Loose, so their order here decides: a built asset wins over one of the same
        // path in the other folder.
        sources.push_back({New<FolderSource>(Folders::BuiltAssets()), Resources::Priority::Loose});
        sources.push_back({New<FolderSource>(Folders::Assets()), Resources::Priority::Loose});
    }
};

Shelf& TheShelf()
{
    static Shelf shelf;
    return shelf;
}

/// A path from outside never leaves its folder.
bool IsInside(std::string_view path)
{
    // Whole parts are compared, so "a/../b" is refused while "a..b" passes.
    return !path.starts_with('/') && std::ranges::none_of(std::filesystem::path(path), [](const auto& part) { return part == ".."; });
}

template <class T> T ReadNumber(std::string_view& bytes)
{
    if (bytes.size() < sizeof(T)) throw std::runtime_error("it ends too early");
    T value;
    // Copied rather than cast, because names of any length stand between the numbers and may leave
    // them unaligned.
    std::memcpy(&value, bytes.data(), sizeof value);
    bytes.remove_prefix(sizeof value);
    return value;
}

void PutNumber(std::string& bytes, uint32_t value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof value); }

constexpr uint32_t packMark = 0x314B5050; // "PPK1"

}

Ref<TextAsset> TextAsset::Read(std::string bytes, const std::string&)
{
    Ref<TextAsset> asset = New<TextAsset>();
    asset->text = std::move(bytes);
    return asset;
}

bool FolderSource::Has(std::string_view path) const
{
    std::error_code ignored;
    return IsInside(path) && std::filesystem::is_regular_file(folder / path, ignored);
}

std::optional<std::string> FolderSource::Read(std::string_view path) const
{
    if (!Has(path)) return std::nullopt;
    return ReadFile(folder / path);
}

std::vector<std::string> FolderSource::List(std::string_view below) const
{
    std::vector<std::string> found;
    std::error_code ignored;
    if (!IsInside(below)) return found;
    // Paths come back relative to the source's own folder, not to the one searched: List("art")
    // gives "art/a.png". A missing folder gives an empty list, as the error code keeps the
    // iterator from throwing.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / below, ignored))
        if (entry.is_regular_file()) found.push_back(entry.path().lexically_relative(folder).string());
    return found;
}

// Checks the index alone; whether an entry points into the file and its block is sound is left to
// Read. The packed bytes stay in memory as long as the source does.
PackSource::PackSource(std::filesystem::path path) : file(std::move(path)), bytes(ReadFile(file))
{
    try
    {
        std::string_view rest = bytes;
        if (ReadNumber<uint32_t>(rest) != packMark) throw std::runtime_error("it is no pack");
        for (uint32_t count = ReadNumber<uint32_t>(rest); count > 0; --count)
        {
            const uint32_t length = ReadNumber<uint32_t>(rest);
            if (length > rest.size()) throw std::runtime_error("it ends too early");
            const std::string name(rest.substr(0, length));
            rest.remove_prefix(length);
            Entry entry{};
            // The order must be the one in which Write puts them.
            for (uint32_t* field : {&entry.offset, &entry.packed, &entry.size, &entry.checksum}) *field = ReadNumber<uint32_t>(rest);
            entries[name] = entry;
        }
    }
    catch (const std::runtime_error& error)
    {
        throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what()));
    }
}

bool PackSource::Has(std::string_view path) const { return entries.contains(path); }

/// Damage concerns the file that it lies in, and no other.
std::optional<std::string> PackSource::Read(std::string_view path) const
{
    const auto found = entries.find(path);
    if (found == entries.end()) return std::nullopt;
    const Entry& entry = found->second;
    std::string content;
    // Goes in as the room there is and comes out as what zlib wrote; the two must agree.
    uLongf size = entry.size;
    // zlib packs a thousand to one at the best: a larger claim is damage, not worth its memory
    if (uint64_t(entry.offset) + entry.packed <= bytes.size() && entry.size / 1100 <= entry.packed)
    {
        content.resize(entry.size);
        if (uncompress(reinterpret_cast<Bytef*>(content.data()), &size, reinterpret_cast<const Bytef*>(bytes.data() + entry.offset),
                       entry.packed) == Z_OK &&
            size == entry.size && crc32(0, reinterpret_cast<const Bytef*>(content.data()), uInt(size)) == entry.checksum)
            return content;
    }
    throw std::runtime_error(fmt::format("{}: {} is damaged", file.string(), path));
}

std::vector<std::string> PackSource::List(std::string_view folder) const
{
    std::vector<std::string> found;
    // The added slash keeps "art" from matching "artist/a.png".
    for (const auto& [name, entry] : entries)
        if (folder.empty() || name.starts_with(std::string(folder) + "/")) found.push_back(name);
    return found;
}

// Lays out mark, count, the index and then the blocks. Offsets count from the start of the file,
// so the length of the whole index must be known before the first entry is written.
void PackSource::Write(const std::filesystem::path& file, const std::map<std::string, std::string>& contents)
{
    std::string index, data;
    uint32_t start = 8;
    // 20 is the name's length and four fields of 4 bytes each; the 8 above are mark and count. A
    // single file "a.txt" makes 8 + 5 + 20, so its block starts at 33.
    for (const auto& [name, content] : contents) start += uint32_t(name.size()) + 20;
    PutNumber(index, packMark);
    PutNumber(index, uint32_t(contents.size()));
    for (const auto& [name, content] : contents)
    {
        // The most that zlib may need. compress2 lowers it to what it used, and just that much of
        // the block is appended.
        uLongf packed = compressBound(content.size());
        std::string block(packed, '\0');
        compress2(reinterpret_cast<Bytef*>(block.data()), &packed, reinterpret_cast<const Bytef*>(content.data()), content.size(), 9);
        PutNumber(index, uint32_t(name.size()));
        index += name;
        PutNumber(index, start + uint32_t(data.size()));
        PutNumber(index, uint32_t(packed));
        PutNumber(index, uint32_t(content.size()));
        PutNumber(index, uint32_t(crc32(0, reinterpret_cast<const Bytef*>(content.data()), uInt(content.size()))));
        data.append(block, 0, packed);
    }
    WriteFile(file, index + data);
}

void Resources::Add(Ref<ResourceSource> source, Priority priority)
{
    auto& sources = TheShelf().sources;
    // Finds the first of equal priority, so a later source goes ahead of its equals: a Loose one
    // added now is asked before the two standard folders.
    const auto place = std::ranges::lower_bound(sources, priority, {}, &Mounted::priority);
    sources.insert(place, {std::move(source), priority});
    ++TheShelf().version;
}

void Resources::Remove(const ResourceSource& source)
{
    // Compared by identity, not by name. Assets already loaded from it stay on the shelf until
    // Forget or UnloadUnused drops them.
    std::erase_if(TheShelf().sources, [&](const Mounted& mounted) { return mounted.source.Get() == &source; });
    ++TheShelf().version;
}

int Resources::Version() { return TheShelf().version; }

bool Resources::Exists(std::string_view path)
{
    return std::ranges::any_of(TheShelf().sources, [&](const Mounted& mounted) { return mounted.source->Has(path); });
}

std::optional<std::string> Resources::ReadBytes(std::string_view path)
{
    for (const Mounted& mounted : TheShelf().sources)
    {
        try
        {
            if (auto bytes = mounted.source->Read(path)) return bytes;
        }
        catch (const std::exception& error)
        {
            Log::Warning(error.what());
        } // the next source may have a sound copy
    }
    return std::nullopt;
}

std::vector<std::string> Resources::List(std::string_view folder)
{
    // The set sorts, and lists a path once when several sources have it.
    std::set<std::string> found;
    for (const Mounted& mounted : TheShelf().sources)
        for (std::string& path : mounted.source->List(folder)) found.insert(std::move(path));
    return {found.begin(), found.end()};
}

std::string Resources::ReadText(std::string_view path)
{
    // The asset stays on the shelf after this; the caller gets a copy of its text.
    const Ref<TextAsset> asset = Load<TextAsset>(path);
    return asset ? asset->text : "";
}

Ref<Asset> Resources::Load(std::type_index type, std::string_view path, std::span<const std::string_view> endings, Reader read)
{
    Shelf& shelf = TheShelf();
    const std::pair key(type, std::string(path));
    const auto prefetched = shelf.prefetched.extract(key.second); // also one that has come too late
    if (const auto found = shelf.assets.find(key); found != shelf.assets.end()) return found->second;

    for (const std::string_view ending : endings)
    {
        const std::string full = key.second + std::string(ending);
        // Prefetched bytes serve in the first round, and every way on from there returns, so the
        // moved string is not used again.
        std::optional<std::string> bytes = prefetched.empty() ? ReadBytes(full) : std::move(prefetched.mapped());
        if (!bytes) continue;
        try
        {
            Ref<Asset> asset = read(std::move(*bytes), full);
            if (!asset) return nullptr;
            // It must equal the key's path, since AssetBundle hands Path() to Forget.
            asset->path = key.second;
            return shelf.assets[key] = asset;
        }
        catch (const std::exception& error)
        {
            Log::Warning(fmt::format("{}: {}", full, error.what()));
        }
        // The first ending with bytes decides: when they cannot be read, later endings are not
        // tried. The failure is not kept, so another Load tries again.
        return nullptr;
    }
    return nullptr;
}

Task<> Resources::Prefetch(std::string path, std::span<const std::string_view> endings)
{
    for (const std::string_view ending : endings)
    {
        const std::string full = path + std::string(ending);
        // Chooses as Load does: the first ending that exists is read, and no other.
        if (!Exists(full)) continue;
        std::vector<Ref<ResourceSource>> sources; // kept here, so that no thread but this one counts their owners
        for (const Mounted& mounted : TheShelf().sources) sources.push_back(mounted.source);
        std::vector<const ResourceSource*> places;
        for (const auto& source : sources) places.push_back(source.Get());
        // The Refs live in the coroutine across the wait, so a Remove in the meantime does not end
        // a source that is being read.
        auto bytes = co_await Threads::Run([places, full]() -> std::optional<std::string>
        {
            for (const ResourceSource* place : places)
            {
                try
                {
                    if (auto found = place->Read(full)) return found;
                }
                catch (const std::exception&)
                {} // the main thread meets it again, and says so
            }
            return std::nullopt;
        });
        if (bytes) TheShelf().prefetched[path] = std::move(*bytes);
        co_return;
    }
}

void Resources::UnloadUnused()
{
    auto& assets = TheShelf().assets;
    // Dropping one asset may release another that this round has already passed, so rounds go on
    // until one drops nothing.
    while (std::erase_if(assets, [](const auto& entry) { return !entry.second.Get()->IsShared(); }) > 0)
    {} // assets may use assets
}

void Resources::Forget(std::string_view path)
{
    // Drops the entries of every type under this path. Whoever holds the old asset keeps it, and a
    // later Load makes a new object beside it.
    std::erase_if(TheShelf().assets, [&](const auto& entry) { return entry.first.second == path; });
}

int Resources::LoadedCount() { return int(TheShelf().assets.size()); }

}
