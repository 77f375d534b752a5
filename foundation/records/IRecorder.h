#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Object.h"

#include <memory>

namespace Q7NModule::Recorder
{

/// A value of any type on its way into a store or out of it.
class AnyValue
{
    using Maker = std::shared_ptr<void> (*)();

public:
    template <class T> static AnyValue Of(T value)
    {
        const Maker make = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
        return {std::make_shared<T>(std::move(value)), Engine::TypeOf<T>(), make};
    }

    const Engine::ValueType& Type() const { return *type; }
    template <class T> bool Is() const { return type->type == typeid(T); }
    template <class T> const T& As() const { return Is<T>() ? *static_cast<const T*>(value.get()) : throw std::bad_cast(); }

    Engine::Json ToJson() const; // throws JsonError when its type has no JSON form
    AnyValue FromJson(const Engine::Json& json) const; // of the same type

private:
    AnyValue(std::shared_ptr<void> value, const Engine::ValueType& type, Maker make) : value(std::move(value)), type(&type), make(make) {}

    std::shared_ptr<void> value; // never changed, so copies share it
    const Engine::ValueType* type;
    Maker make;
};

/// A small store of records by key: numbers, texts, dates and everything that has a JSON form. Used on the main thread.
class IRecorder : public virtual Engine::Object
{
    template <class T> using Stored = std::conditional_t<std::is_convertible_v<T, const char*>, std::string, T>;

public:
    /// The default when there is no such key, or its value is no T.
    template <class T> Stored<T> Get(std::string_view key, T defaultValue = {})
    {
        if (!HasKey(key)) return defaultValue;
        return Read(key, AnyValue::Of<Stored<T>>(std::move(defaultValue))).template As<Stored<T>>();
    }

    /// False when the value cannot be stored.
    template <class T> bool Set(std::string_view key, T value) { return Write(key, AnyValue::Of<Stored<T>>(std::move(value))); }

    virtual bool HasKey(std::string_view key) const = 0;
    virtual void DeleteKey(std::string_view key) = 0;

    /// Makes durable what was set.
    virtual void SaveAll() = 0;

    /// Removes everything that the recorder can reach.
    virtual void DeleteAll() = 0;

protected:
    friend class CachingRecorder;

    /// Answers a value of the default's type, or the default.
    virtual AnyValue Read(std::string_view key, const AnyValue& defaultValue) = 0;
    virtual bool Write(std::string_view key, const AnyValue& value) = 0;
};

/// A recorder that knows its keys and how many times it was saved.
class IDocument : public virtual IRecorder
{
public:
    virtual int Version() = 0;
    virtual std::vector<std::string> GetKeys() = 0;
};

}
