#pragma once

#include "platform/analytics/action_events/ActionEventBase.h"
#include "platform/analytics/core/Constants.h"

namespace Q7NPlatform::AnalyticsBase
{

/// Where the remote settings of the action events come from.
class ActionEventConfigHelper : public Engine::Object
{
public:
    std::optional<std::vector<ActionEventConfig>> Configs{std::in_place}; // nothing after a text that is no JSON
    Engine::Event<ActionEventConfigHelper&> OnFetchComplete;

    virtual void Init() = 0;
};

/// Feeds the action events by their keys, which are in Constants::AEO_Events. An unknown key is logged, and nothing throws.
class ActionEventManager
{
public:
    static void AddValue(const std::string& key, int value);
    static void SetValue(const std::string& key, int value);
    /// For those that count money.
    static void AddPrice(const std::string& key, float price);
    static Engine::Ptr<ActionEventBase> GetActionEvent(const std::string& key);

    /// The item whose gains and uses the wallet reports.
    static const std::string& CoinInventoryId() { return coinInventoryId; }
    static void SetCoinInventoryId(std::string inventoryId) { coinInventoryId = std::move(inventoryId); }

    // ---- the start
    static void SetActionEvent(ActionEventBase& actionEvent);
    static void SetActionEventConfigHelper(ActionEventConfigHelper& helper);
    static void BeforeSceneLoad();

private:
    static void OnReadyActionEventConfig(ActionEventConfigHelper& helper);

    static inline std::string coinInventoryId = "coin";
};

}
