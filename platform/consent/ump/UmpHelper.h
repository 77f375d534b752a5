#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Event.h"

namespace Q7NPlatform::Ump
{

NAMED_ENUM(UmpStatusType, NoInstance, BeforeLoad, UpdateError, LoadError, ShowError, NotRequired, Obtained, ReadyToShow, Agreed, Rejected)

struct UmpResult
{
    UmpStatusType status = UmpStatusType::NoInstance;
    std::string message;
};

/// Nothing is a failure.
class IUmpConsent : public Engine::Object
{
public:
    virtual Engine::Task<std::optional<UmpResult>> Show() = 0; // at the start, where the form is due
    virtual Engine::Task<std::optional<UmpResult>> ShowAgain() = 0; // at the player's wish
};

/// The ad network's consent form.
class UmpHelper
{
public:
    static void SetUmpConsent(Engine::Ref<IUmpConsent> consent);
    static bool UmpImplemented() { return bool(umpConsent); }

    static Engine::Task<UmpResult> ShowConsent() { return Ask(&IUmpConsent::Show, "Show"); }
    static Engine::Task<UmpResult> ShowConsentAgain() { return Ask(&IUmpConsent::ShowAgain, "ShowAgain"); }

    [[clang::no_destroy]] static inline Engine::Event<const UmpResult&> OnChangeConsent; // each result, before the asker has it

private:
    static Engine::Task<UmpResult> Ask(Engine::Task<std::optional<UmpResult>> (IUmpConsent::*show)(), const char* name);

    [[clang::no_destroy]] static inline Engine::Ref<IUmpConsent> umpConsent;
};

}
