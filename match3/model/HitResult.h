#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/// What an entity answers to a hit.
struct HitResult
{
    bool Changed = false; // it reacted
    bool Destroyed = false; // the hit was its last
    bool PreventHit = false; // it shields what lies below

    static const HitResult NONE, PREVENT;

    std::string ToString() const
    {
        auto word = [](bool value) { return value ? "True" : "False"; };
        return fmt::format("Changed {} | Destroyed {} | PreventHit {}", word(Changed), word(Destroyed), word(PreventHit));
    }
    bool operator==(const HitResult&) const = default;
};

inline constexpr HitResult HitResult::NONE{}, HitResult::PREVENT{false, false, true};

}
