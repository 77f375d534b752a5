/*
 * Turns XML text into node trees that are kept as prototypes and copied whenever a new tree is
 * wanted. Named and NamedAsync look a name up in the index that All() keeps, and the resource
 * loader is given the path. Read parses the text and lets a Builder make the tree: used templates
 * first, then an element's own attributes and children over them, and references last, when the
 * whole tree stands. Mistakes in attributes, names and references do not stop a build; they are
 * logged and gathered in one list for all templates, which Check adds to and TakeProblems empties.
 * Only XML that cannot be parsed throws.
 */
#include "engine/scene/Template.h"

#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/core/Words.h"
#include "engine/text/Text.h"

#include <pugixml.hpp>

namespace Engine
{

namespace
{

// All() cuts off the last character to get the name of the folder, so the slash has to stay.
constexpr std::string_view folder = "templates/";
// Shared by all templates: Complain and CheckNode add to it, and it grows until TakeProblems
// empties it.
std::vector<std::string> problems;

using Values = std::map<std::string, std::string, std::less<>>;

/// A parsed file and where we are in it, for messages.
struct Source
{
    // The text stays beside the parsed document because line numbers are counted in it and Use
    // searches it for open places.
    std::string path, text;
    pugi::xml_document document;

    void Complain(pugi::xml_node at, const std::string& what) const
    {
        const size_t offset = size_t(std::max<ptrdiff_t>(at.offset_debug(), 0));
        // The line is one more than the line breaks before the element: with two breaks before it,
        // the message says 3. The offset is held to the size of the text so that the count cannot
        // run past its end.
        std::string message = fmt::format(
            "{}:{}: {}", path, std::count(text.begin(), text.begin() + ptrdiff_t(std::min(offset, text.size())), '\n') + 1, what);
        Log::Warning(message);
        problems.push_back(std::move(message));
    }
};

// Throws std::runtime_error with the line when the XML is malformed or has no root element. Use
// turns that into a complaint, while Read lets it pass on to its caller.
std::unique_ptr<Source> Parse(const std::string& path, std::string text)
{
    auto source = std::make_unique<Source>();
    source->path = path;
    source->text = std::move(text);
    const pugi::xml_parse_result result = source->document.load_buffer(source->text.data(), source->text.size());
    if (!result)
        throw std::runtime_error(fmt::format(
            "line {}: {}", std::count(source->text.begin(), source->text.begin() + result.offset, '\n') + 1, result.description()));
    return source;
}

/// Those that others build on are read again and again, so they are kept.
const Source& Used(const std::string& path)
{
    // The file's bytes are fetched at each call and compared, so a changed file is parsed anew and
    // only the parsing is spared. If Parse throws, the entry stays as it was, and an empty one is
    // tried again next time.
    static std::map<std::string, std::unique_ptr<Source>> parsed;
    std::string text = Resources::ReadBytes(path).value_or("");
    auto& source = parsed[path];
    if (!source || source->text != text) source = Parse(path, std::move(text));
    return *source;
}

/// Builds one tree. References are led to their goals when all is there, since later parts may bring them.
class Builder
{
public:
    // Needs a fresh Builder for each tree, since the references it gathers are not cleared
    // afterwards.
    Ref<Node> Build(const Source& source, pugi::xml_node element, const Values& values)
    {
        Ref<Node> node = New<Node>();
        BuildNode(source, element, values, *node);
        for (const Reference& reference : references) Lead(reference);
        return node;
    }

private:
    // A reference that has been read but not yet led to its goal. For a list of references there
    // is one of these for each path, and its type is that of the item, not of the list.
    struct Reference
    {
        const Source* source;
        pugi::xml_node element;
        std::string field, path;
        Node* node;
        const ValueType* type;
        std::function<void*()> value; // lists may move their elements until all is read
    };

    // The order decides who wins: the used template fills the node first, then the element's own
    // attributes and children change what it left. With the steps turned round, the template would
    // overwrite what its user wrote.
    void BuildNode(const Source& source, pugi::xml_node element, const Values& values, Node& node)
    {
        if (const pugi::xml_attribute use = element.attribute("use"))
            Use(source, element, Fill(source, element, use.value(), values), values, node);
        for (const pugi::xml_attribute attribute : element.attributes())
        {
            const std::string_view name = attribute.name();
            if (name == "use") continue;
            // An unknown attribute is a mistake only on a node without `use`. On the others it may
            // be meant for a place in the used template, and Use checks that.
            if (!SetOnNode(node, name, Fill(source, element, attribute.value(), values), source, element) && !element.attribute("use"))
                source.Complain(element, fmt::format("a node has no {}", name));
        }
        for (const pugi::xml_node child : element.children())
        {
            if (child.type() != pugi::node_element) continue;
            if (std::string_view(child.name()) == "node") BuildChild(source, child, values, node);
            else BuildComponent(source, child, values, node);
        }
    }

    void BuildChild(const Source& source, pugi::xml_node element, const Values& values, Node& node)
    {
        // A name that is already there, for instance from a used template, leads to that node,
        // which is changed in place. A child without a name cannot be matched, so it becomes a new
        // node called "Node" each time.
        const std::string name = Fill(source, element, element.attribute("name").value(), values);
        if (Node* existing = name.empty() ? nullptr : node.Find(name))
        {
            BuildNode(source, element, values, *existing);
            return;
        }
        const Ref<Node> child = New<Node>(name.empty() ? "Node" : name);
        child->SetParent(node, false);
        BuildNode(source, element, values, *child);
    }

    // Builds the used template's root onto the given node itself, not onto a child, so the root's
    // components and children become the node's own.
    void Use(const Source& source, pugi::xml_node element, const std::string& name, const Values& values, Node& node)
    {
        const auto& all = Template::All();
        const auto found = all.find(name);
        if (found == all.end())
        {
            source.Complain(element, fmt::format("there is no template {}", name));
            return;
        }
        // Stops endless recursion. The template being read is not in the list itself, so when A
        // uses B and B uses A, the list grows to B, A and the second B is refused.
        if (std::ranges::find(inUse, name) != inUse.end())
        {
            source.Complain(element, fmt::format("{} uses itself", name));
            return;
        }
        inUse.push_back(name);
        // A node further inside starts with nothing: what its template was given reaches the used
        // one only through an attribute such as text="{text}".
        Values given;
        if (element == source.document.document_element()) given = values; // a template that refines another one hands on what it was given
        // The element's own attributes go over those handed on. They are filled with the outer
        // values here, since the used template knows nothing of the outer places.
        for (const pugi::xml_attribute attribute : element.attributes())
            given[attribute.name()] = Fill(source, element, attribute.value(), values);
        try
        {
            const Source& used = Used(found->second);
            BuildNode(used, used.document.document_element(), given, node);
            // Finds attributes that would have no effect. Only the opening brace and the name are
            // searched for, so that {text:OK} counts as well as {text}.
            for (const pugi::xml_attribute attribute : element.attributes())
                if (!IsNodeAttribute(attribute.name()) && used.text.find(fmt::format("{{{}", attribute.name())) == std::string::npos &&
                    !TakesInTurn(used, attribute.name()))
                    source.Complain(element, fmt::format("{} has no place for {}", name, attribute.name()));
        }
        catch (const std::runtime_error& error)
        {
            // A used file that cannot be parsed costs only this use; the complaint stands at the
            // element that asked for it, and the rest of the tree is still built.
            source.Complain(element, fmt::format("{}: {}", found->second, error.what()));
        }
        // Comes after the catch, so the name leaves the list on failure too and a later sibling
        // may use the same template.
        inUse.pop_back();
    }

    /// A template that only refines another one hands on what it does not know itself.
    static bool TakesInTurn(const Source& used, std::string_view name)
    {
        // Follows the `use` of root elements from one template to the next until one has the place
        // or the chain ends.
        const std::string next = used.document.document_element().attribute("use").value();
        const auto found = Template::All().find(next);
        if (next.empty() || found == Template::All().end()) return false;
        const std::string text = Resources::ReadBytes(found->second).value_or("");
        if (text.find(fmt::format("{{{}", name)) != std::string::npos) return true;
        // The parsed source is a temporary that lives until the inner call returns, which is as
        // long as the reference to it is needed.
        return TakesInTurn(*Parse(found->second, text), name);
    }

    /// Puts values into the {places} of a text.
    static std::string Fill(const Source& source, pugi::xml_node element, std::string_view text, const Values& values)
    {
        // With no value for text, "{text:OK}" becomes "OK" and "{text}" becomes nothing. Values
        // are put in as they are and not searched for places again.
        std::string filled;
        while (!text.empty())
        {
            const size_t open = text.find('{'), close = text.find('}', open);
            // A place begins with a letter, so other braces stay in the text. With max given as 5,
            // "{0} of {max}" becomes "{0} of 5".
            const bool isPlace = open != text.npos && close != text.npos && close > open + 1 && std::isalpha((unsigned char)text[open + 1]);
            if (!isPlace)
            {
                // Only the text up to and including this brace is copied, so that a real place
                // further on is still found.
                const size_t end = open == text.npos ? text.size() : open + 1;
                filled += text.substr(0, end);
                text.remove_prefix(end);
                continue;
            }
            filled += text.substr(0, open);
            // The first colon ends the name, and what follows may hold more of them:
            // "{time:10:30}" has the default "10:30".
            const std::string_view place = text.substr(open + 1, close - open - 1), name = place.substr(0, place.find(':'));
            if (const auto found = values.find(name); found != values.end()) filled += found->second;
            else if (name.size() < place.size()) filled += place.substr(name.size() + 1);
            text.remove_prefix(close + 1);
        }
        return filled;
    }

    // Both SetOnNode and the check in Use go by this list. A new node attribute needs its name
    // here as well as a branch in SetOnNode, which otherwise turns it away at once.
    static bool IsNodeAttribute(std::string_view name)
    {
        static constexpr std::string_view known[] = {"name",  "use",    "pos",     "size",   "scale", "angle",
                                                     "pivot", "anchor", "margins", "active", "layer"};
        return std::ranges::find(known, name) != std::end(known);
    }

    // The result tells whether the node knows the attribute, not whether its text was right. A
    // wrong text is complained about here and still gives true, so BuildNode does not complain a
    // second time.
    static bool SetOnNode(Node& node, std::string_view name, const std::string& text, const Source& source, pugi::xml_node element)
    {
        if (!IsNodeAttribute(name)) return false;
        Vector2 pair;
        Vector3 triple;
        // Serves only as four numbers in a row: left, bottom, right and top.
        Rect four;
        float number = 0;
        bool flag = false, isRight = true;
        if (name == "name") node.SetName(text);
        else if (name == "pos")
        {
            if ((isRight = FromText(triple, text))) node.SetAnchoredPosition(triple);
        }
        else if (name == "size")
        {
            if ((isRight = FromText(pair, text))) node.SetSizeDelta(pair);
        }
        else if (name == "pivot")
        {
            if ((isRight = FromText(pair, text))) node.SetPivot(pair);
        }
        else if (name == "scale")
        {
            // A z of 0 is taken as 1, so that a scale that leaves out the depth does not flatten
            // the node.
            if ((isRight = FromText(triple, text))) node.SetScale({triple.x, triple.y, triple.z == 0 ? 1 : triple.z});
        }
        else if (name == "angle")
        {
            if ((isRight = FromText(number, text))) node.SetAngle(number);
        }
        else if (name == "active")
        {
            if ((isRight = FromText(flag, text))) node.SetActive(flag);
        }
        else if (name == "layer") node.SetLayerBelow(Layers::Number(text));
        else if (name == "margins")
        {
            if ((isRight = FromText(four, text))) node.Stretch(four.x, four.y, four.width, four.height);
        }
        else if (name == "anchor") isRight = SetAnchor(node, text);
        if (!isRight) source.Complain(element, fmt::format("{} cannot be \"{}\"", name, text));
        return true;
    }

    // Takes four numbers, the lower corner before the upper, or words. An unknown word gives false
    // before anything is set, so the node keeps the anchors it had.
    static bool SetAnchor(Node& node, const std::string& text)
    {
        if (Rect four; FromText(four, text))
        {
            node.SetAnchors({four.x, four.y}, {four.width, four.height});
            return true;
        }
        // Starts in the centre, and each word changes only the axes it speaks of. "top right" ends
        // with both corners at (1, 1), "wide top" with (0, 1) and (1, 1). Later words win, so
        // "stretch left" is a strip along the left edge.
        Vector2 min{0.5f, 0.5f}, max = min;
        for (std::string_view rest = text; !rest.empty();)
        {
            const std::string_view word = rest.substr(0, rest.find(' '));
            // The last word has no space after it, hence the limit. Two spaces in a row give an
            // empty word, which is passed over.
            rest.remove_prefix(std::min(word.size() + 1, rest.size()));
            if (word == "left") min.x = max.x = 0;
            else if (word == "right") min.x = max.x = 1;
            else if (word == "bottom") min.y = max.y = 0;
            else if (word == "top") min.y = max.y = 1;
            else if (word == "stretch") min = {0, 0}, max = {1, 1};
            else if (word == "wide") min.x = 0, max.x = 1;
            else if (word == "high") min.y = 0, max.y = 1;
            else if (word != "center" && !word.empty()) return false;
        }
        node.SetAnchors(min, max);
        return true;
    }

    /// Whose class is chosen by whoever uses the template.
    static bool IsOpen(pugi::xml_node component) { return std::string_view(component.name()) == "component"; }

    // A node gets at most one component of a class from XML: a second element of the same class
    // changes the first component, which is also how a template's components are refined.
    void BuildComponent(const Source& source, pugi::xml_node element, const Values& values, Node& node)
    {
        const std::string name = IsOpen(element) ? Fill(source, element, element.attribute("class").value(), values) : element.name();
        const Description* description = Description::Find(name);
        // The class must be one that can be made and that derives from Component; the cast further
        // down relies on it.
        if (!description || !description->make || !description->IsA(DescriptionOf<Component>()))
        {
            source.Complain(element, fmt::format("there is no component {}", name));
            return;
        }
        Component* component = nullptr;
        // The class has to be exactly the same. A component of a derived class does not count, and
        // a new one is added beside it.
        for (const Ref<Component>& one : node.Components())
            if (Description::Of(*one) == description) component = one.Get();
        if (!component) component = &node.Add(Ref<Component>(static_cast<Component*>(description->make().Get())));
        if (auto* text = dynamic_cast<Text*>(component)) // first, so that the text's own attributes hold over its style
            if (const std::string style = Fill(source, element, element.attribute("style").value(), values);
                !style.empty() && !text->SetStyle(style))
                source.Complain(element, fmt::format("there is no text style {}", style));
        SetFields(source, element, values, node, *description, [component](const Description& owner) { return owner.as(*component); });
    }

    /// Sets the fields of a component, or of a record in a list.
    void SetFields(const Source& source, pugi::xml_node element, const Values& values, Node& node, const Description& description,
                   const std::function<void*(const Description& owner)>& record)
    {
        // The record is asked for anew at each access, with the description of the class that owns
        // the field, because the field may come from a base class and the record may have moved.
        for (const pugi::xml_attribute attribute : element.attributes())
        {
            // This attribute has already chosen the class, so it is not looked up as a field.
            if (std::string_view(attribute.name()) == "class" && IsOpen(element)) continue;
            const Field* field = description.FindField(attribute.name());
            if (!field)
            {
                source.Complain(element, fmt::format("{} has no {}", description.name, attribute.name()));
                continue;
            }
            const std::string text = Fill(source, element, attribute.value(), values);
            const ValueType& type = field->type();
            // Holds a copy of the function, since a reference keeps it until Lead runs, long after
            // this call has returned.
            const auto value = [record, field] { return field->In(record(*field->owner)); };
            if (type.fromText)
            {
                // An empty text that does not fit is let pass: it is what a {place} without value
                // or default leaves behind.
                if (!type.fromText(value(), text) && !text.empty())
                    source.Complain(element, fmt::format("{} cannot be \"{}\"", attribute.name(), text));
            }
            else if (type.refer) references.push_back({&source, element, attribute.name(), text, &node, &type, value});
            else if (type.element) SetList(source, element, attribute.name(), text, node, type, value);
            else source.Complain(element, fmt::format("{} cannot be written as text", attribute.name()));
        }
        // The list names met so far in this element. The first child of a name clears the list and
        // the later ones add to it, so two children leave two records, whatever the used template
        // had.
        std::set<std::string_view> begun;
        for (const pugi::xml_node child : element.children())
        {
            if (child.type() != pugi::node_element) continue;
            const Field* field = description.FindField(child.name());
            const ValueType* type = field ? &field->type() : nullptr;
            // For a list this is the type of its items; a field that is a single record stands for
            // itself and is filled in place.
            const ValueType* item = type && type->element ? &type->element() : type;
            if (!type || !item->record)
            {
                source.Complain(child, fmt::format("{} has no list {}", description.name, child.name()));
                continue;
            }
            void* const value = field->In(record(*field->owner));
            size_t index = 0;
            if (type->element)
            {
                if (begun.insert(child.name()).second) type->clear(value); // a list replaces the one of the used template
                // Counted before the new record is added, so the count is the new record's index:
                // 0 for the first child, 1 for the second.
                type->forEach(value, [](void*, void* count) { ++*static_cast<size_t*>(count); }, &index);
                type->append(value);
            }
            SetFields(source, child, values, node, item->record(), [=](const Description& owner)
            {
                // Finds the record again by its index at each call, since a pointer kept from
                // before could be stale once the list has grown.
                void* at = field->In(record(*field->owner));
                if (type->element)
                {
                    std::pair<size_t, void*> wanted(index, nullptr);
                    type->forEach(at, [](void* element, void* with)
                    {
                        auto& [left, found] = *static_cast<std::pair<size_t, void*>*>(with);
                        // Counts down to the wanted item. After 0 the unsigned number wraps to its
                        // largest value, so no later item matches.
                        if (left-- == 0) found = element;
                    }, &wanted);
                    at = wanted.second;
                }
                // Climbs from the record's own class to the one that owns the field and adjusts
                // the address at each step, as a base part need not lie at the start of the
                // object.
                for (const Description* of = &item->record(); of != &owner && of->toBase; of = of->base) at = of->toBase(at);
                return at;
            });
        }
    }

    void SetList(const Source& source, pugi::xml_node element, const char* name, std::string_view text, Node& node, const ValueType& type,
                 const std::function<void*()>& list)
    {
        // The written list replaces that of the used template, and an empty text leaves it empty.
        type.clear(list());
        const ValueType& item = type.element();
        for (size_t index = 0; !text.empty(); ++index)
        {
            // "A, B" gives "A" and " B", and trimming removes the space. An empty word between two
            // commas still adds an item; a comma at the very end does not.
            const std::string_view word = text.substr(0, text.find(','));
            text.remove_prefix(std::min(word.size() + 1, text.size()));
            const std::string one(Trim(word));
            // Added for references too, though their goal is not known yet: the slot must exist so
            // that the index still fits when Lead comes.
            void* const added = type.append(list());
            if (item.fromText)
            {
                if (!item.fromText(added, one)) source.Complain(element, fmt::format("{} cannot hold \"{}\"", name, one));
            }
            else if (item.refer)
                references.push_back({&source, element, name, one, &node, &item, [list, index, &type]
                {
                    // Runs only when the whole tree is there, and finds the slot by its index
                    // because the list may have grown since.
                    std::pair<size_t, void*> wanted(index, nullptr);
                    type.forEach(list(), [](void* element, void* with)
                    {
                        auto& [left, found] = *static_cast<std::pair<size_t, void*>*>(with);
                        if (left-- == 0) found = element;
                    }, &wanted);
                    return wanted.second;
                }});
        }
    }

    // Tries the goal node itself first, then its components in order, and the first that the field
    // accepts is taken. A field that wants a Text can thus name just the node that carries it.
    static void Lead(const Reference& reference)
    {
        // An empty path means no reference, so the field stays as it is and nothing is complained
        // about.
        if (reference.path.empty()) return;
        Node* const goal = reference.node->Find(reference.path);
        bool isFound = goal && reference.type->refer(reference.value(), goal);
        if (goal && !isFound)
            for (const Ref<Component>& component : goal->Components())
                if ((isFound = reference.type->refer(reference.value(), component.Get()))) break;
        if (!isFound)
            reference.source->Complain(reference.element, fmt::format("{}: {} leads to {}", reference.field, reference.path,
                                                                      goal ? "another kind of thing" : "nothing"));
    }

    std::vector<Reference> references;
    // The chain of templates being built at this moment, not all that were ever used, so two
    // siblings may use the same one.
    std::vector<std::string> inUse;
};

}

Ref<Template> Template::Read(std::string xml, const std::string& path)
{
    // Has to outlive the Builder, whose references point into it. The finished tree does not need
    // it.
    const std::unique_ptr<Source> source = Parse(path, std::move(xml));
    Ref<Template> made = New<Template>();
    // No values are given at the top, so places in the template's own file take their defaults.
    made->prototype = Builder().Build(*source, source->document.document_element(), {});
    return made;
}

const std::map<std::string, std::string, std::less<>>& Template::All()
{
    static std::map<std::string, std::string, std::less<>> all;
    static int version = -1;
    // The index is built again only when the version of the resources has changed; the exchange
    // stores the new version in the same step as it compares the old one.
    if (std::exchange(version, Resources::Version()) == Resources::Version()) return all;
    all.clear();
    for (const std::string& path : Resources::List(folder.substr(0, folder.size() - 1)))
    {
        const std::filesystem::path file(path);
        if (file.extension() != ".xml") continue;
        // The key is the bare file name, so templates/ui/Popup.xml is found as "Popup". When two
        // files share a name, the first one listed stays and the other is only logged.
        const auto [place, isNew] = all.emplace(file.stem().string(), path);
        if (!isNew) Log::Warning(fmt::format("{} and {} have the same name", place->second, path));
    }
    return all;
}

// Only the part after the last slash counts: "ui/Popup" looks for "Popup", whatever folder it lies
// in. Without a slash, rfind gives npos, and adding 1 makes it 0, the whole name.
bool Template::Exists(std::string_view name) { return All().contains(name.substr(name.rfind('/') + 1)); }

/// The path without its ending, or nothing.
static std::string PathOf(std::string_view name)
{
    const auto found = Template::All().find(name.substr(name.rfind('/') + 1));
    // Takes off the four characters of ".xml", which All() has made sure are there.
    return found == Template::All().end() ? "" : found->second.substr(0, found->second.size() - 4);
}

Ref<Template> Template::Named(std::string_view name)
{
    const std::string path = PathOf(name);
    return path.empty() ? nullptr : Resources::Load<Template>(path);
}

// The name is taken by value because a coroutine may outlive the text its caller passed.
Task<Ref<Template>> Template::NamedAsync(std::string name)
{
    const std::string path = PathOf(name);
    if (path.empty()) co_return nullptr;
    co_return co_await Resources::LoadAsync<Template>(path);
}

Ref<Node> Template::Make(Ptr<Node> parent) const { return prototype->Copy(parent); }

// Goes through the base classes of each component too, so inherited fields are checked as well.
// The tree no longer knows its XML, so a problem names the node's path, the class and the field.
static void CheckNode(const Node& node, const std::string& path)
{
    for (const Ref<Component>& component : node.Components())
        for (const Description* at = Description::Of(*component); at; at = at->base)
            for (const Field& field : at->fields)
            {
                if (!field.type().check) continue;
                const std::string problem = field.type().check(field.In(*component), *component);
                if (!problem.empty())
                    problems.push_back(fmt::format("{}: {}: {}.{}: {}", path, node.Path(), at->name, field.name, problem));
            }
    for (const Ref<Node>& child : node.Children()) CheckNode(*child, path);
}

// Returns nothing itself; what it finds waits in the shared list for TakeProblems.
void Template::Check() const { CheckNode(*prototype, Path()); }

// Leaves the list empty, so each problem is handed out once.
std::vector<std::string> Template::TakeProblems() { return std::exchange(problems, {}); }

}
