/*
 * Shows the number of leaves at its paths in a view that is made from a template once that number
 * is above zero. Changes of the paths end in UpdateBadge, which does nothing while the badge is
 * out of the scene; in it, BadgeManager calls it too.
 */
#include "platform/badges/Badge.h"

#include "engine/scene/Node.h"
#include "engine/scene/Template.h"
#include "engine/text/Text.h"

namespace Q7NModule::Badge
{

REGISTER(Badge)

void Badge::OnCreated()
{
    isInScene = true;
    UpdateBadge();
    BadgeManager::Instance().AddToManagedBadgeList(*this);
}

void Badge::OnDestroyed()
{
    isInScene = false;
    BadgeManager::Instance().RemoveFromManagedBadgeList(*this);
}

void Badge::SetBadgePath(BadgeType newType, BadgeSize newSize, bool showsCount, std::vector<std::string> newPaths)
{
    type = newType;
    size = newSize;
    isShownCount = showsCount;
    paths = std::move(newPaths);
    UpdateBadge();
}

void Badge::Clear()
{
    paths.clear();
    UpdateBadge();
}

int Badge::Count() const
{
    int count = 0;
    // Paths are counted one by one: with the leaf "a/b", the paths "a" and "a/b" together give 2.
    for (const std::string& path : paths) count += BadgeManager::Instance().GetLastNodesCount(type, path);
    return count;
}

void Badge::UpdateBadge()
{
    if (!isInScene) return;
    if (badgeNode) Show(Count());
    else if (!isLoading && Count() > 0) LoadBadgeNode().Start();
}

void Badge::Show(int count)
{
    badgeNode->SetActive(count > 0);
    if (!numText) return;
    numText->GetNode().SetActive(isShownCount);
    if (isShownCount) numText->SetText(std::to_string(count));
}

Engine::Task<> Badge::LoadBadgeNode()
{
    isLoading = true;
    const Engine::Ref<Engine::Template> loaded =
        co_await Engine::Template::NamedAsync(fmt::format("Badges/{0}_{1}", type.ToString(), size.ToString()));
    isLoading = false;
    // The badge may have left the scene during the load.
    if (!loaded || !isInScene) co_return;

    badgeNode = loaded->Make(&GetNode());
    badgeNode->SetLayerBelow(GetNode().Layer());
    numText = badgeNode->GetBelow<Engine::Text>(true); // the view may be hidden just now
    // Counted anew, since UpdateBadge shows nothing while the template is loading.
    Show(Count());
}

}
