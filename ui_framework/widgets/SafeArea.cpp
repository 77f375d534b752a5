/*
 * Fits a node's anchors to the screen's safe area after the extensions on the same node have
 * altered it. They are collected once at the start, and later updates drop those that are gone and
 * ask the rest whether to work it out again. That begins from the screen's own values, so changes
 * do not pile up; it runs in pixels first and in shares of the screen after the division.
 */
#include "ui_framework/widgets/SafeArea.h"

#include "engine/drawing/Camera.h"
#include "engine/scene/Node.h"
#include "foundation/utility/Define.h"

namespace Q7NModule::Utility
{

using namespace Engine;

REGISTER(AbstractSafeAreaExtension)
REGISTER(ExtensibleSafeArea)
REGISTER(IosNotchOffsetSafeAreaExtension)
REGISTER(PortraitSafeArea)

static constexpr bool isDevelopersDesktop = Define::IS_STANDALONE && Define::IS_DEVELOP;

// Positive values move an edge up. From y 0 and height 1000, lower 50 and upper -50 give y 50 and
// height 900.
static void MoveEdges(Rect& area, float lower, float upper)
{
    area.y += lower;
    area.height += upper - lower;
}

void ExtensibleSafeArea::OnStarted()
{
    for (const Ref<Component>& component : GetNode().Components())
        if (auto* extension = dynamic_cast<AbstractSafeAreaExtension*>(component.Get())) extensions.emplace_back(extension);
    UpdateAnchor();
}

void ExtensibleSafeArea::OnUpdate()
{
    std::erase_if(extensions, [](const auto& extension) { return !extension; });
    if (std::ranges::any_of(extensions, [](const auto& extension) { return extension->NeedUpdate(); })) UpdateAnchor();
}

void ExtensibleSafeArea::UpdateAnchor()
{
    const Vector2 screen = Screen::Size();
    Rect area = Screen::SafeArea();
    if (isDevelopersDesktop && fakeNotch) MoveEdges(area, 0.05f * screen.y, -0.05f * screen.y);
    for (const auto& extension : extensions) extension->ChangeSafeAreaInPixel(area);
    area = {area.x / screen.x, area.y / screen.y, area.width / screen.x, area.height / screen.y};
    for (const auto& extension : extensions) extension->ChangeSafeAreaInRatio(area);
    GetNode().SetAnchors({area.x, area.y}, {area.Right(), area.Top()});
}

void IosNotchOffsetSafeAreaExtension::ChangeSafeAreaInRatio(Rect& safeArea) const
{
    const bool hasNotch = Define::IS_IOS && Screen::SafeArea().Size() != Screen::Size();
    if (hasNotch || (isDevelopersDesktop && fakeDevice)) MoveEdges(safeArea, bottomRatioOffset, topRatioOffset);
}

// Storing the new size while comparing reports a change once.
bool PortraitSafeArea::NeedUpdate() { return std::exchange(previous, Screen::Size()) != Screen::Size(); }

void PortraitSafeArea::ChangeSafeAreaInRatio(Rect& safeArea) const
{
    const float aspect = Screen::Size().x / Screen::Size().y, most = maxScreenWidth / maxScreenHeight;
    if (aspect <= most) return;
    // An aspect of 1.5 against 0.75 cuts 0.5 of the screen's width, a quarter from either side.
    const float cut = (aspect - most) / aspect;
    safeArea.x += cut / 2;
    safeArea.width -= cut;
}

}
