#pragma once

#include "ui_framework/TypedScreen.h"

/// The popups and pages as those see them who know no more than a name: `play --open`, and the test that opens each of them.
struct AnyScreen
{
    using Sample = Q7NModule::Thimbrel::ScreenSample<std::any>;

    static std::vector<std::string> All();

    /// Says why there is no screen of this name, and which are called nearly so; empty when there is one.
    static std::string WhyNot(const std::string& name);

    /// The states that it names as worth a look. One that is no class of its own has a single one.
    static std::vector<Sample> Samples(const std::string& name);

    /// Asks for it in this state, once no other screen comes or goes. Ends at once when it is a page, and a popup's when that has closed;
    /// either throws what went wrong.
    static Task<> Open(std::string name, Sample sample);

    static Ptr<Node> Find(const std::string& name); // on the screen; null when it is not
    static bool IsAtRest(); // nothing comes or goes
};
