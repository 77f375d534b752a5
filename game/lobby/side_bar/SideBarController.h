#pragma once

#include "engine/interface/Layout.h"
#include "game/lobby/LobbyParts.h"
#include "game/lobby/side_bar/SideBarIcon.h"

/// The two columns of icons at the edges of the lobby. Its static operations do nothing while there is no lobby.
class SideBarController : public Component
{
public:
    struct CountLimitInfo
    {
        DESCRIBE_RECORD(CountLimitInfo, targetType, layoutGroup)
        SideBarIcon::Type targetType = SideBarIcon::Type::None;
        Weak<LineLayout> layoutGroup;

        void SetSize(bool isCompact) const;
    };

    DESCRIBE(SideBarController, Component, countLimitInfos)

public:
    static constexpr size_t limitCount = 6; // in a column

    ///     static const ListEntry hasIcon(SideBarController::Icons, 20, [] { return "DailySpinIcon"; });
    /// The place only decides between icons of the same SideBarIcon::Order.
    static inline LobbyParts Icons;
    [[clang::no_destroy]] static inline Weak<SideBarController> Controller;

    static void Initialize();
    static void RedrawAll() { RedrawAllAsync().Start(); }
    static Task<> RedrawAllAsync();

    /// Shown or not.
    template <class T> static Ptr<T> GetIcon()
    {
        if (!Controller) return nullptr;
        for (const Weak<SideBarIcon>& icon : Controller->SideBarIcons())
            if (T* const found = dynamic_cast<T*>(icon.IfAlive())) return found;
        return nullptr;
    }

    /// Leads the player to a new icon: the finger points at it until he taps it, which sends the trigger. False when there is none to point
    /// at; its column may be full.
    static Task<bool> PointAt(std::function<Ptr<SideBarIcon>()> find, std::string triggerKey, bool allowedToTouchOtherPlace = true);

    const std::vector<Weak<SideBarIcon>>& SideBarIcons();
    void ArrangeIcons();
    void OnDidEnterTask();

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::vector<SideBarIcon*> ShownIcons(SideBarIcon::Type column);
    void SetIconsSize();

    std::vector<CountLimitInfo> countLimitInfos;
    std::vector<Weak<SideBarIcon>> sideBarIcons;
};
