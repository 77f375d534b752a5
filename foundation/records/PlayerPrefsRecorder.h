#pragma once

#include "engine/store/Store.h"
#include "foundation/records/IRecorder.h"

namespace Q7NModule::Recorder
{

/// Keeps records in the persistent store under their own keys. Whole numbers, booleans, floats, texts and dates lie there as
/// such, everything else as JSON.
class PlayerPrefsRecorder : public virtual IRecorder
{
public:
    explicit PlayerPrefsRecorder(Engine::Store& store = Engine::Store::Main()) : store(store) {}

    bool HasKey(std::string_view key) const override { return store.HasKey(key); }
    void DeleteKey(std::string_view key) override { store.DeleteKey(key); }
    void SaveAll() override { store.Save(); }
    void DeleteAll() override { store.DeleteAll(); } // what others keep there goes too

protected:
    AnyValue Read(std::string_view key, const AnyValue& defaultValue) override;
    bool Write(std::string_view key, const AnyValue& value) override;

private:
    Engine::Store& store;
};

/// The same with a list of the keys that were written through it, which it keeps in the store beside them.
class PlayerPrefsDocument final : public PlayerPrefsRecorder, public IDocument
{
public:
    explicit PlayerPrefsDocument(std::string_view prefix, Engine::Store& store = Engine::Store::Main());

    int Version() override { return Get(versionKey, 0); }
    std::vector<std::string> GetKeys() override { return Keys(); }
    void SaveAll() override;
    void DeleteAll() override; // only its own keys

protected:
    bool Write(std::string_view key, const AnyValue& value) override;

private:
    std::vector<std::string>& Keys();

    std::string keysKey, versionKey;
    std::optional<std::vector<std::string>> keys;
};

}
