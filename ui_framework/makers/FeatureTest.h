#pragma once

#include "foundation/utility/ColoredDebug.h"

#include <functional>

/// What a test driver from outside has one feature do: operations with the mark "Driver". Besides their answer the driver has the log, and
/// IsTestSuccess to ask whether the last one came to its end.
///
///     struct AppleTestHelper : FeatureTest<AppleTestHelper>
///     {
///         DESCRIBE(AppleTestHelper, void, IsTestSuccess, TestHarvest)
template <class Feature> class FeatureTest
{
public:
    static bool IsTestSuccess() { return testSuccess; }

protected:
    /// Hands on what the test throws.
    static void Run(const std::string& beginning, const std::function<void()>& test)
    {
        testSuccess = false;
        SetValueOnTestAutomator(beginning);
        test();
        testSuccess = true;
        SetValueOnTestAutomator("Success");
    }
    static inline bool testSuccess = false;

private:
    static void SetValueOnTestAutomator(const std::string& message)
    {
        using Q7NModule::Utility::ColoredDebug, Q7NModule::Utility::DebugColor;
        ColoredDebug::Log("[TestAutomator] Set Test Value: " + message, DebugColor::Cyan);
    }
};
