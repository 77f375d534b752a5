#pragma once

namespace Sandbox
{

/// A part of the stand-in phone or of its servers enters itself in its own .cpp:
///     const Sandbox::Part browser([] { Service<Browser>::Install(std::make_shared<PhoneBrowser>()); });
/// Parts are installed by order and removed the other way round. The services that they installed go by themselves.
class Part
{
public:
    explicit Part(void (*install)(), void (*remove)() = nullptr, int order = 0);
};

/// Gives the game a fresh phone and its servers, before the first stage of its start. A test that needs them calls it too.
void Install();
void Remove();

}
