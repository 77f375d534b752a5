#pragma once

#include "engine/core/OrderedList.h"
#include "match3/model/GlobalSetting.h"
#include "tools/editor/EditInspector.h"
#include "ui_framework/makers/PanelRows.h"

namespace Custom
{

class EditGameView;

NAMED_ENUM(InspectorTab, Level, Goals, Board, Pieces, Falls, Cameras)

/// How the inspector's headlines look, by what is below them: styles of assets/Styles.xml.
struct StyleManager
{
    static constexpr std::string_view missionStyle = "EditorGoals", globalSettingStyle = "EditorSetting",
                                      cameraHeaderStyle = "EditorCamera";
};

/// A part of the inspector: lines that show what they edit in each frame. `set` functions go through EditedLevel, which marks the level.
struct GlobalSettingEditorUI
{
    std::string title;
    std::vector<Q7NModule::Fennix::PanelRow> rows;
    bool isFolded = false; // at first: the board has no use for it
    std::string_view style = StyleManager::globalSettingStyle;
};

/// What the parts of the inspector work on.
class EditedLevel
{
public:
    using Rows = std::vector<Q7NModule::Fennix::PanelRow>;
    template <class T> using Value = Q7NModule::Fennix::PanelValue<T>;

    EditedLevel(EditInspector& inspector, EditGameView& view, std::function<void()> redraw, std::vector<Ref<Object>>& held)
        : Inspector(inspector), View(view), Redraw(std::move(redraw)), held(held)
    {}

    EditInspector& Inspector;
    EditGameView& View;
    const std::function<void()> Redraw; // of the tab at hand, for a change that needs other lines

    EditGameController& Controller() const { return Inspector.Controller(); }
    const IGameInitializer& Game() const { return Controller().Initializer(); }

    void Keep(Ref<Object> object) const { held.push_back(std::move(object)); } // for as long as the lines are there

    /// A value of the level: whoever sets another one has changed the level.
    template <class T> Value<T> Of(std::function<T()> get, std::function<void(const T&)> set) const
    {
        return {get, [inspector = Weak<EditInspector>(&Inspector), get, set](const T& value)
        {
            if (get() == value) return;
            set(value);
            inspector->SetModified(true);
        }};
    }
    template <class T> Value<T> Of(T& variable) const
    {
        return Of<T>([&variable] { return variable; }, [&variable](const T& value) { variable = value; });
    }

    static Q7NModule::Fennix::PanelRow IntSlider(std::string name, Value<int> value); // to 100, or what is written
    Q7NModule::Fennix::PanelRow FloatSlider(std::string name, float& value) const; // a share

    /// One of a level's or a camera's goals, and how much of it. It counts over these tiles, which are asked for anew each time.
    using Tiles = std::function<std::vector<Tile*>()>;
    void MissionDrawer(Rows& rows, std::string name, Value<Ref<Mission>> slot, Tiles tiles) const;

private:
    void HowMany(Rows& rows, const Ref<Mission>& mission, Tiles tiles) const;

    std::vector<Ref<Object>>& held;
};

/// Shows the parts of the inspector, a tab at a time, and anew for each level. A part enters itself with its tab:
///     static const ListEntry sizes(EditInspectorUI::Components, 100, [](const EditedLevel& level)
///     { return std::vector{EditInspectorUI::Part{InspectorTab::Board, {"Size", {…}}}}; });
class EditInspectorUI final : public Component
{
    DESCRIBE(EditInspectorUI, Component, tabBar, componentRoot)

public:
    struct Part
    {
        InspectorTab tab;
        GlobalSettingEditorUI shown;
        GlobalSettingIndex edits = GlobalSettingIndex::NONE; // which of the level's settings
    };
    static inline OrderedList<std::vector<Part>(const EditedLevel&)> Components;

    void Initialize(EditInspector& inspector, EditGameView& view);
    void Show(InspectorTab tab);

protected:
    void OnUpdate() override;

private:
    void Redraw(); // in the next frame: the line that asks for it may still be at work
    void CreateComponents();
    void ShowTabBar();

    Weak<Node> tabBar, componentRoot;
    Weak<EditInspector> inspector;
    Weak<EditGameView> view;
    static inline InspectorTab shownTab = InspectorTab::Level; // also after a play test
    std::map<std::string, bool> folded; // by title, as he has left them
    bool isStale = false, isNewLevel = false;
    std::vector<Ref<Object>> held; // what the lines write to and who made them, until the lines are gone
};

}
