/*
 * Gives the inspector's board tab the lines of each registered editor whose index is that of one
 * of the level's settings, in the editors' order; each such pair is prepared and then drawn within
 * its own Guard.
 */
#include "tools/editor/SettingEditors.h"

namespace Custom
{

static const ListEntry others(EditInspectorUI::Components, 200, [](const EditedLevel& level)
{
    std::vector<EditInspectorUI::Part> parts;
    for (const Ref<GlobalSettingEditor>& editor : EditorInitializer::GlobalSettingEditors.Answers())
        for (const Ref<GlobalSetting>& setting : level.Controller().GlobalSettings())
        {
            if (setting->Index() != editor->Index) continue;
            level.Keep(editor);
            Guard([&]
            {
                editor->OnInitialize(level.Controller(), *setting);
                parts.push_back({InspectorTab::Board, {NameOf(editor->Index), editor->DrawEditorUI(level, *setting)}, editor->Index});
            });
        }
    return parts;
});

}
