#pragma once

#include "engine/text/Text.h"
#include "game/Prelude.h"

/// Fills the text on its node as soon as the string tables are there.
class LoadingTextSetter : public Component
{
    DESCRIBE(LoadingTextSetter, Component, targetText)

public:
    static constexpr std::string_view LoadingDefaultText = "Loading...";

protected:
    void OnStarted() override;

private:
    Task<> SetLoadingText();

    Weak<Text> targetText;
};
