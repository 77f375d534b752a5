#pragma once

#include "match3/model/ParameterEnums.h"

namespace Gildrake
{

/// What a level says of one entity or setting. A record is a value inside its owner and is copied with it.
/// Its described fields are what level files hold:
///     struct ColorParameter : Parameter
///     {
///         PARAMETER(ColorParameter, Parameter, Color)
///         ColorIndex Color;
///     };
struct Parameter
{
    DESCRIBE_RECORD(Parameter)

    virtual ~Parameter() = default;

    /// The record's own fields, for those who read and write it without knowing its class.
    virtual const Engine::Description& GetDescription() const;

    /// 0 for a record of the same class, else -1.
    virtual int CompareTo(const Parameter& other) const;

    /// Called before the record is written, and after it was read.
    virtual void OnSerialize() {}
    virtual void OnDeserialize() {}

protected:
    Parameter() = default;
    Parameter(const Parameter&) = default;
    Parameter& operator=(const Parameter&) = default;
};

#define PARAMETER(Class, Base, ...) \
    DESCRIBE(Class, Base, __VA_ARGS__) \
public: \
    const Engine::Description& GetDescription() const override;

/// Something with a record of its level. The record lies in its owner and is copied with it; one of another class gives it back its first
/// values.
template <std::derived_from<Parameter> T, class Owner> class WithParameter : public Owner
{
public:
    T parameter;

    void SetParameter(const Parameter& value) override
    {
        const T* own = dynamic_cast<const T*>(&value);
        parameter = own ? *own : T();
    }

protected:
    using Owner::Owner;
};

/// The record of an entity without data.
struct ZeroParameter : Parameter
{
    PARAMETER(ZeroParameter, Parameter)
};

/// The cells that an entity covers; x and y are those of its lowest and leftmost cell.
struct AbstractRectParameter : Parameter
{
    PARAMETER(AbstractRectParameter, Parameter, x, y, width, height)
    int x = 0, y = 0, width = 0, height = 0;
};

}
