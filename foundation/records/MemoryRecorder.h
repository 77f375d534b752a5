/*
 * Holds records in memory, either for their own sake or as a cache before another recorder. The
 * Get and Set of IRecorder end in the Read and Write of these classes. The cache is asked first
 * and filled from the main recorder, and what is written goes to both.
 */
#pragma once

#include "engine/core/OrderedMap.h"
#include "foundation/records/PlayerPrefsRecorder.h"

namespace Q7NModule::Recorder
{

/// Keeps records as long as it lives.
class MemoryRecorder : public virtual IRecorder
{
public:
    bool HasKey(std::string_view key) const override { return records.Contains(std::string(key)); }
    void DeleteKey(std::string_view key) override { records.Remove(std::string(key)); }
    void SaveAll() override {}
    void DeleteAll() override { records.clear(); }

protected:
    // Friendship is not inherited, so the one in IRecorder does not open these overrides to a
    // CachingRecorder that calls them on a MemoryRecorder.
    friend class CachingRecorder;
    AnyValue Read(std::string_view key, const AnyValue& defaultValue) override;
    bool Write(std::string_view key, const AnyValue& value) override;

    // AnyValue has no default constructor, so the optional gives a new key something to start
    // with. Write fills it at once, and Read relies on that.
    Engine::OrderedMap<std::string, std::optional<AnyValue>> records;
};

// Both bases share one virtual IRecorder, so the methods of MemoryRecorder also fulfil what
// IDocument leaves open.
class MemoryDocument final : public MemoryRecorder, public IDocument
{
public:
    int Version() override { return Get(versionKey, 0); }
    std::vector<std::string> GetKeys() override;
    // The version is a record like the others: GetKeys names it after the first save, and
    // DeleteAll puts it back to 0.
    void SaveAll() override { Set(versionKey, Version() + 1); }

private:
    static constexpr const char* versionKey = "MemoryDocument_Version";
};

/// Reads each key of a slower recorder only once.
class CachingRecorder : public IRecorder
{
public:
    explicit CachingRecorder(Engine::Ref<IRecorder> mainRecorder) : MainRecorder(std::move(mainRecorder)) {}

    bool HasKey(std::string_view key) const final { return CacheRecorder->HasKey(key) || MainRecorder->HasKey(key); }
    void DeleteKey(std::string_view key) final;
    // The cache needs no saving, since Write has already passed each value on.
    void SaveAll() final { MainRecorder->SaveAll(); }
    void DeleteAll() final;

protected:
    AnyValue Read(std::string_view key, const AnyValue& defaultValue) final;
    bool Write(std::string_view key, const AnyValue& value) final;

    // Once a key is held here the main recorder is no longer asked for its value, so a change made
    // there by another way stays unseen.
    const Engine::Ref<MemoryRecorder> CacheRecorder = Engine::New<MemoryRecorder>();
    const Engine::Ref<IRecorder> MainRecorder;
};

class PlayerPrefsCacheRecorder final : public CachingRecorder
{
public:
    PlayerPrefsCacheRecorder() : CachingRecorder(Engine::New<PlayerPrefsRecorder>()) {}
};

}
