#pragma once

#include "foundation/records/IRecorder.h"

namespace Q7NModule::Recorder
{

/// One record, kept under one key of a recorder.
template <class T> class RecordBase : public Engine::Object
{
public:
    explicit RecordBase(Engine::Ref<IRecorder> recorder) : recorder(std::move(recorder)) {}

    IRecorder& Recorder() const { return *recorder; }

    /// Loaded on first use.
    T& Record()
    {
        if (!record) record = Load();
        return *record;
    }

    /// Whoever owns the recorder makes it durable.
    virtual void Save() { recorder->Set(Key(), Record()); }

protected:
    virtual std::string Key() const = 0;
    virtual T Load() { return recorder->template Get<T>(Key()); }

    Engine::Ref<IRecorder> recorder;

private:
    std::optional<T> record;
};

}
