#pragma once

#include "match3/play/Mission.h"
#include "tools/editor/EditInspectorUI.h"

namespace Custom
{

/// Edits one kind of the level's settings for which the inspector has no lines of its own.
class GlobalSettingEditor : public Object
{
public:
    explicit GlobalSettingEditor(GlobalSettingIndex index) : Index(index) {}
    const GlobalSettingIndex Index;

    virtual void OnInitialize(IEditGameController& controller, GlobalSetting& globalSetting) {} // before its lines are made
    virtual EditedLevel::Rows DrawEditorUI(const EditedLevel& level, GlobalSetting& globalSetting) = 0;
};

/// Adds lines to a goal of one kind, below how much of it is wanted.
class MissionEditor : public Object
{
public:
    explicit MissionEditor(MissionIndex index) : Index(index) {}
    const MissionIndex Index;

    virtual EditedLevel::Rows DrawEditorInspector(const EditedLevel& level, Mission& mission) = 0;
};

/// Both enter themselves:
///     static const ListEntry bonus(EditorInitializer::MissionEditors, 10, [] { return Ref<MissionEditor>(New<BonusEditor>()); });
struct EditorInitializer
{
    static inline OrderedList<Ref<GlobalSettingEditor>()> GlobalSettingEditors;
    static inline OrderedList<Ref<MissionEditor>()> MissionEditors;
};

}
