/*
 * Keeps one entry per theme and draws the fitting one when SetUp is told of a theme, by OnEnabled
 * or from outside. OnCreated first stores the built look as the Normal entry, which is what makes
 * the way back possible.
 */
#include "game/ui/themes/DynamicThemeChanger.h"

#include "engine/scene/Node.h"

REGISTER(DynamicThemeChanger)

void DynamicThemeChanger::OnCreated()
{
    if (!targetImage) targetImage = GetNode().Get<Image>();
    if (!targetText) targetText = GetNode().Get<Text>();
    DrawInfo* normal = Find(Theme::Normal);
    // A new entry has the theme Normal by default. An existing one has its sprite and style
    // overwritten with what the targets show now.
    if (!normal) normal = &drawInfos.emplace_back();
    if (targetImage) normal->sprite = targetImage->GetSprite();
    if (targetText) normal->material = targetText->Style();
    DynamicThemeHelper::AddElement(*this);
}

void DynamicThemeChanger::OnDestroyed()
{
    DynamicThemeHelper::RemoveElement(*this);
    drawInfos.clear();
}

DynamicThemeChanger::DrawInfo* DynamicThemeChanger::Find(Theme theme)
{
    const auto found = std::ranges::find(drawInfos, theme, &DrawInfo::theme);
    return found == drawInfos.end() ? nullptr : &*found;
}

void DynamicThemeChanger::SetUp(Theme theme)
{
    // Replaced before the comparison, so going from Normal to a theme without an entry draws
    // nothing.
    if (!Find(theme)) theme = Theme::Normal;
    if (theme != currentTheme)
    {
        // Shown again first, as the node may have been hidden for Normal.
        SetSceneObjectActive(true);
        currentTheme = theme;
        if (const DrawInfo* info = Find(theme)) Draw(*info);
    }
    // Outside the branch above, because currentTheme starts as Normal: a first SetUp with Normal
    // changes no theme but still has to hide the node.
    if (hideOnNormal && currentTheme == Theme::Normal) SetSceneObjectActive(false);
}

void DynamicThemeChanger::Draw(const DrawInfo& info)
{
    if (targetImage && info.sprite)
    {
        targetImage->SetSprite(info.sprite);
        if (info.setNativeSize) targetImage->SetNativeSize();
    }
    if (targetText && !info.material.empty()) targetText->SetStyle(info.material);
    if (info.enableLocalPosition) GetNode().SetLocalPosition(info.localPosition);
}

void DynamicThemeChanger::SetSceneObjectActive(bool active)
{
    if (setSceneObjectActive) GetNode().SetActive(active);
}
