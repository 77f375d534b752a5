#pragma once

#include <any>
#include <functional>
#include <optional>
#include <stdexcept>
#include <vector>

namespace Q7NModule::Thimbrel
{

/// The parameter of a screen that takes none, and the result of one that gives none.
struct Nothing
{
    constexpr Nothing(std::nullopt_t = std::nullopt) {}
};

/// One state of a screen that is worth a look: what it is opened with, and what must be so before.
template <class P> struct ScreenSample
{
    ScreenSample(P param = P(), std::function<void()> prepare = {}) : param(std::move(param)), prepare(std::move(prepare)) {}

    P param;
    std::function<void()> prepare;
};

/// A page or popup as those see it who know only its name.
class ITypedScreen
{
public:
    virtual ~ITypedScreen() = default;
    virtual std::vector<ScreenSample<std::any>> UntypedSamples() const = 0;

protected:
    virtual void TakeParameter(const std::any& param) = 0;
};

/// Gives a page or popup its parameter. One that is opened by name, with none, gets P().
template <class P, class Base> class TypedScreen : public Base
{
public:
    using ParameterType = P;
    using Sample = ScreenSample<P>;

    /// The test of all screens opens it with each of these, in the running game. Name those with the longest texts.
    virtual std::vector<Sample> Samples() const { return {Sample()}; }

    std::vector<ScreenSample<std::any>> UntypedSamples() const final
    {
        std::vector<ScreenSample<std::any>> all;
        for (const Sample& sample : Samples()) all.emplace_back(std::any(sample.param), sample.prepare);
        return all;
    }

protected:
    const P& Param() const { return typedParam; }

private:
    void TakeParameter(const std::any& param) final
    {
        const P* given = std::any_cast<P>(&param);
        if (!given && param.has_value()) throw std::invalid_argument(this->GetName() + " was opened with another screen's parameter");
        typedParam = given ? *given : P();
    }

    P typedParam = P();
};

}
