#pragma once

#include "engine/core/Words.h"
#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// One of the views between which the team's tab changes.
class TeamUIBase : public Component
{
    DESCRIBE(TeamUIBase, Component)

public:
    void Activate() { GetNode().SetActive(true); } // it fills itself as it is enabled
    void Deactivate() { GetNode().SetActive(false); }
    virtual void Redraw() {}

protected:
    /// A team's name has three characters, of which an emoji is two.
    static bool IsTooShort(std::string_view name)
    {
        const auto isEmoji = [](char first) { return (unsigned char)first >= 0xF0; };
        return CountCharacters(name) + std::ranges::count_if(name, isEmoji) < 3;
    }
};
