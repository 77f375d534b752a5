#pragma once

#include "engine/text/Text.h"

/// Fills the text on its node as soon as the string tables are there.
class LoadingTextSetter : public Engine::Component
{
    DESCRIBE(LoadingTextSetter, Component, targetText)

public:
    static constexpr std::string_view LoadingDefaultText = "Loading...";

protected:
    void OnStarted() override;

private:
    Engine::Task<> SetLoadingText();

    Engine::Weak<Engine::Text> targetText;
};
