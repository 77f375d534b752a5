#pragma once

#include "engine/scene/Component.h"
#include "platform/badges/BadgeManager.h"

namespace Engine
{
class Text;
}

namespace Q7NModule::Badge
{

/// Shows a badge on its node while one of its paths has leaves. The template "Badges/TYPE_SIZE" is loaded when it is first needed.
class Badge final : public Engine::Component
{
    DESCRIBE(Badge, Engine::Component)

public:
    void SetBadgePath(BadgeType type, BadgeSize size, bool isShownCount, std::vector<std::string> paths);
    void UpdateBadge();
    void Clear();

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    int Count() const;
    void Show(int count);
    Engine::Task<> LoadBadgeNode();

    Engine::Weak<Engine::Node> badgeNode;
    Engine::Weak<Engine::Text> numText;
    BadgeType type{0};
    BadgeSize size{0};
    std::vector<std::string> paths;
    bool isShownCount = false, isLoading = false, isInScene = false;
};

}
