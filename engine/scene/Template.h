#pragma once

#include "engine/resources/Resources.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"

#include <map>

namespace Engine
{

/// A node tree that is written in XML and made as often as it is needed:
///
///     <node name="AlarmPopup" use="Popup">
///       <AlarmPopup descText="Panel/Desc"/>
///       <node name="Panel" size="600 400">
///         <node name="Desc" pos="0 40"><Text key="SOMETHING_WRONG" style="Body"/></node>
///         <node name="Ok" use="GreenButton" pos="0 -120" text="OK" click="OnClickClose"/>
///       </node>
///     </node>
///
/// - A node takes name, use, pos, size, scale, angle, pivot, anchor, margins, active and layer. Anchors are "left", "top right",
///   "stretch" or four numbers; margins (left bottom right top) stretch over the parent.
/// - Other elements are components; their attributes are their described fields. References are paths from the node. A field that
///   is a list of records takes child elements of its name, a list of references takes paths with commas.
/// - Colours and the styles of texts go by the names that assets/Styles.xml gives them (Styles.h).
/// - `use` builds on another template: what has the same name or class there is changed, the rest is added. Attributes that a node
///   does not know fill the {places} that the used template leaves open: {text}, or {text:OK} where it has a value of its own.
/// - `<component class="{popup}"/>` is one whose class is such a place: a frame can set the fields of whatever popup it is for.
class Template final : public Asset
{
public:
    static constexpr std::string_view Endings[] = {".xml"};
    static Ref<Template> Read(std::string xml, const std::string& path);

    /// By its name, wherever below assets/templates it lies; or by its path there. Empty when there is none.
    static Ref<Template> Named(std::string_view name);
    static Task<Ref<Template>> NamedAsync(std::string name); // without holding up the frame while the file is read
    static bool Exists(std::string_view name);

    /// A new node tree, in play at once when its parent is.
    Ref<Node> Make(Ptr<Node> parent = nullptr) const;

    /// The tree that the copies are made of. It is never in play.
    const Node& Prototype() const { return *prototype; }

    /// Every file below assets/templates, by name.
    static const std::map<std::string, std::string, std::less<>>& All();

    /// Looks closer than a load does: at what buttons and animation events call, at the triggers that code sets, at sounds.
    void Check() const;

    /// What was found wrong in all templates since the last call, each with its file and line.
    static std::vector<std::string> TakeProblems();

private:
    Ref<Node> prototype;
};

}
