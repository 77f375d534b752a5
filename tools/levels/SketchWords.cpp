/*
 * Translates between the words of a sketch and the game's entities. Reading finds a kind by its
 * name, takes the game's usual entity of that kind and then changes the fields that are given.
 * Writing goes the other way by reading a candidate name back and adding just the fields in which
 * the entity differs from it. Both directions therefore depend on the same tables and the same
 * idea of what is usual, and a change to one has to be matched in the other.
 */
#include "tools/levels/SketchWords.h"

#include "engine/core/Words.h"
#include "game/Prelude.h"
#include "game/rules/definition/BlockerKind.h"
#include "match3/play/Mission.h"

using namespace Custom;

namespace
{

// A name stands for an index and a display type, and may bring one field, written as a sketch
// would write it and set before the user's own.
struct KindName
{
    std::string_view name;
    EntityIndex index;
    int displayType = 0;
    std::string_view field = {};
};

constexpr KindName PieceNames[] = {
    {"piece", EntityIndex::NORMAL_PIECE, 0, "color=random"},
    {"any", EntityIndex::NORMAL_PIECE, 0, "color=any"},
    {"red", EntityIndex::NORMAL_PIECE, 0, "color=red"},
    {"yellow", EntityIndex::NORMAL_PIECE, 0, "color=yellow"},
    {"green", EntityIndex::NORMAL_PIECE, 0, "color=green"},
    {"blue", EntityIndex::NORMAL_PIECE, 0, "color=blue"},
    {"purple", EntityIndex::NORMAL_PIECE, 0, "color=purple"},
    {"orange", EntityIndex::NORMAL_PIECE, 0, "color=orange"},
    {"line", EntityIndex::LINE_PIECE, 0, "lineDirection=horizontal"},
    {"column", EntityIndex::LINE_PIECE, 0, "lineDirection=vertical"},
    {"bomb", EntityIndex::BOMB_PIECE},
    {"rocket", EntityIndex::FLY_AWAY_PIECE},
    {"special", EntityIndex::RAINBOW_PIECE}, // as a goal it counts every special piece
    {"rainbow", EntityIndex::RAINBOW_PIECE},
    {"creator", EntityIndex::DEFAULT_CREATOR},
};

// Made once, at the first call. The names are views, so the texts of the blocker kinds have to
// outlive the list. Pieces come first and win if a name occurs twice, since the search stops at
// the first.
const std::vector<KindName>& KindNames()
{
    static const auto names = []
    {
        std::vector<KindName> all(std::begin(PieceNames), std::end(PieceNames));
        for (const BlockerKind& kind : BlockerKind::All.Answers())
            for (const BlockerKind::Word& word : kind.words) all.push_back({word.text, kind.Index(), word.displayType});
        return all;
    }();
    return names;
}

/// From ColorIndex::ALL on.
constexpr std::string_view ColorWords[] = {"any", "random", "none", "red", "yellow", "green", "blue", "purple", "orange"};

// Tries the listed enums in turn and casts only where the type is the same. Empty if the value is
// of none of them.
template <class... Enums> std::string EnumWord(const ValueType& type, const void* value)
{
    std::string name;
    ((type.type == typeid(Enums) ? void(name = NameOf(*static_cast<const Enums*>(value))) : void()), ...);
    return name;
}

}

SketchWords::Words SketchWords::Split(std::string_view text, char separator)
{
    Words words;
    for (const auto word : std::views::split(text, separator))
        if (!word.empty()) words.emplace_back(word.begin(), word.end());
    return words;
}

std::string SketchWords::Upper(std::string_view text)
{
    std::string upper(text);
    // toupper must not be given a negative char, hence the cast.
    for (char& letter : upper) letter = char(std::toupper(uint8_t(letter)));
    return upper;
}

// The first mission that wants this kind with this look, or null.
const Mission* SketchWords::UsualMission(EntityIndex index, int displayType) const
{
    for (const auto& [name, mission] : game.Missions())
    {
        const Entity* wanted = mission ? mission->MissionEntity() : nullptr;
        if (wanted && wanted->Index() == index && wanted->DisplayType() == displayType) return mission.Get();
    }
    return nullptr;
}

// Starts from a clone of the game's template, then gives it the parameter of a model: for a goal
// the entity of the usual mission, else the first one offered for placement. Without a model the
// template's own parameter stays.
Ref<Entity> SketchWords::Usual(EntityIndex index, int displayType, Use use) const
{
    const auto prototype = game.EntityTemplates().find(index);
    if (prototype == game.EntityTemplates().end() || prototype->second->Index() != index)
        throw std::runtime_error(fmt::format("the game has no {}", NameOf(index)));
    const Ref<Entity> entity = prototype->second->Clone();
    entity->SetDisplayType(displayType);

    const Mission* mission = use == Use::Goal ? UsualMission(index, displayType) : nullptr;
    const Entity* model = mission ? mission->MissionEntity() : nullptr;
    // The test for a model comes first, so a mission's entity is not replaced and the first match
    // is kept.
    for (const Ref<Entity>& offered : game.ForPlacementEntities())
        if (!model && offered->Index() == index && offered->DisplayType() == displayType) model = offered.Get();
    if (model && model->GetParameter()) entity->SetParameter(*model->GetParameter());
    return entity;
}

// ---- reading

Ref<Entity> SketchWords::Read(std::span<const std::string> words, Use use) const
{
    if (words.empty()) throw std::runtime_error("a name is missing");
    KindName kind{};
    if (const auto known = std::ranges::find(KindNames(), words[0], &KindName::name); known != KindNames().end()) kind = *known;
    else if (const auto index = ValueOf<EntityIndex>(Upper(words[0]))) kind.index = *index;
    else throw std::runtime_error(fmt::format("what is {}?", words[0]));

    // The preset comes before the given fields and these are set in order, so the last one counts:
    // `line lineDirection=vertical` ends up vertical.
    Words fields = Split(kind.field);
    for (const std::string& word : words.subspan(1))
        if (!word.starts_with("look=")) fields.push_back(word);
        else if (!FromText(kind.displayType, std::string_view(word).substr(5))) throw std::runtime_error("a look is a number");

    const Ref<Entity> entity = Usual(kind.index, kind.displayType, use);
    for (const std::string& field : fields)
    {
        if (!entity->GetParameter()) throw std::runtime_error(fmt::format("{} has no fields", words[0]));
        ReadField(*entity->GetParameter(), field);
    }
    return entity;
}

Ref<Entity> SketchWords::ReadWord(std::string_view word) const
{
    Words words = Split(word, ':');
    // An entity within a field has to be one word, so colons stand for its blanks and semicolons
    // for the colons one level further in. `a:b=c;d=e` becomes the words `a` and `b=c:d=e`, and
    // the value `c:d=e` is then read in the same way.
    for (std::string& inner : words) std::ranges::replace(inner, ';', ':');
    return Read(words);
}

void SketchWords::ReadField(Parameter& record, std::string_view word) const
{
    const size_t equals = word.find('=');
    if (equals == word.npos) throw std::runtime_error(fmt::format("{} has no value", word));
    const std::string name = InSmallLetters(word.substr(0, equals));
    const std::string_view text = word.substr(equals + 1);

    // `size=3x2` is short for `width=3` and `height=2`. A size that does not have two parts is
    // looked up as an ordinary field.
    if (const Words sides = Split(text, 'x'); name == "size" && sides.size() == 2)
    {
        ReadField(record, "width=" + sides[0]);
        ReadField(record, "height=" + sides[1]);
        return;
    }

    // ForEachField visits all fields and the returns inside leave only the current one, so a hit
    // has to be remembered out here.
    bool isKnown = false;
    record.GetDescription().ForEachField(&record, [&](const Field& field, void* value)
    {
        if (InSmallLetters(field.name) != name) return;
        isKnown = true;
        const ValueType& type = field.type();
        const auto color = std::ranges::find(ColorWords, text);
        // The order matters: entities and colours have words of their own, then plain values are
        // tried as typed and in capitals, as enum names need, and the rest is read as JSON.
        if (type.type == typeid(Ref<Entity>)) *static_cast<Ref<Entity>*>(value) = ReadWord(text);
        else if (type.type == typeid(ColorIndex) && color != std::end(ColorWords))
            *static_cast<ColorIndex*>(value) = ColorIndex(ColorIndex::ALL.Value() + int(color - ColorWords));
        else if (type.fromText && !type.element && (type.fromText(value, text) || type.fromText(value, Upper(text)))) return;
        else if (type.fromJson) type.fromJson(value, ParseJson(text));
        else throw std::runtime_error(fmt::format("a sketch cannot say {}", field.name));
    });
    if (!isKnown) throw std::runtime_error(fmt::format("{} has no {}", record.GetDescription().name, name));
}

// ---- writing

std::string SketchWords::Write(const Entity& entity, Use use) const
{
    // Reads the name back to learn what it already implies, with the same use, as goals and placed
    // entities can have different usual values.
    const auto phrase = [&](std::string name)
    {
        const Ref<Entity> usual = Read(Split(name), use);
        return entity.GetParameter() ? name + WriteFields(*entity.GetParameter(), *usual->GetParameter()) : name;
    };

    std::string best;
    for (const KindName& kind : KindNames())
    {
        if (kind.index != entity.Index() || kind.displayType != entity.DisplayType()) continue;
        const std::string text = phrase(std::string(kind.name));
        // Fewest blanks means fewest extra fields. A vertical line piece is `line
        // lineDirection=vertical` or `column`, and the second wins. At a tie the earlier name
        // stays, so a RAINBOW_PIECE is written as `special`, not `rainbow`.
        if (best.empty() || std::ranges::count(text, ' ') < std::ranges::count(best, ' ')) best = text;
    }
    if (!best.empty()) return best;
    // Has to stay readable for Read, which turns the name into capitals again and takes the look
    // from `look=`.
    return phrase(InSmallLetters(NameOf(entity.Index())) + (entity.DisplayType() ? fmt::format(" look={}", entity.DisplayType()) : ""));
}

std::string SketchWords::WriteWord(const Entity& entity) const
{
    std::string word = Write(entity);
    // Colons must be replaced before blanks; the other way round the new colons would become
    // semicolons too.
    std::ranges::replace(word, ':', ';');
    std::ranges::replace(word, ' ', ':');
    return word;
}

std::string SketchWords::WriteFields(const Parameter& record, const Parameter& usual) const
{
    const auto valuesOf = [&](const Parameter& parameter)
    {
        std::vector<std::pair<std::string_view, std::string>> values;
        // The cast is only there because ForEachField wants a record it may change; the values are
        // just read.
        parameter.GetDescription().ForEachField(const_cast<Parameter*>(&parameter), [&](const Field& field, void* value)
        { values.emplace_back(field.name, WriteValue(field.type(), value)); });
        return values;
    };

    std::string text;
    const auto *rect = dynamic_cast<const AbstractRectParameter*>(&record), *usualRect = dynamic_cast<const AbstractRectParameter*>(&usual);
    // Width and height go out together as one size, even if only one of them is unusual.
    if (rect && usualRect && (rect->width != usualRect->width || rect->height != usualRect->height))
        text = fmt::format(" size={}x{}", rect->width, rect->height);

    const auto usualValues = valuesOf(usual);
    for (const auto& field : valuesOf(record))
    {
        const auto& [name, value] = field;
        // The position is left out, since the drawing itself shows where a rectangle lies.
        const bool isPlace = rect && (name == "x" || name == "y" || name == "width" || name == "height");
        // Compares name and text together, so a field is written when its text differs from the
        // usual one.
        if (!isPlace && !value.empty() && !std::ranges::count(usualValues, field))
            text += fmt::format(" {}{}={}", InSmallLetters(name.substr(0, 1)), name.substr(1), value);
    }
    return text;
}

/// Empty for what has no text.
std::string SketchWords::WriteValue(const ValueType& type, const void* value) const
{
    if (type.type == typeid(Ref<Entity>))
    {
        const Entity* entity = static_cast<const Ref<Entity>*>(value)->Get();
        return entity ? WriteWord(*entity) : "";
    }
    if (type.type == typeid(ColorIndex))
    {
        // Unsigned on purpose: a value below ALL wraps to a huge number and fails the range test
        // like one beyond the last word. Both then fall through to the general ways below.
        const size_t position = size_t(static_cast<const ColorIndex*>(value)->Value()) - size_t(ColorIndex::ALL.Value());
        if (position < std::size(ColorWords)) return std::string(ColorWords[position]);
    }
    if (const std::string name = EnumWord<Direction, PathType, LineDirection>(type, value); !name.empty()) return InSmallLetters(name);
    if (const std::string name = EnumWord<HitAvailableType>(type, value); !name.empty()) return name;
    // Lists of records with a field that has no JSON form cannot be written whole, so they count
    // as having no text.
    const bool holdsEntities = type.element && type.element().record &&
                               std::ranges::any_of(type.element().record().fields, [](const Field& field) { return !field.type().toJson; });
    return type.toJson && !holdsEntities ? WriteJson(type.toJson(value)) : "";
}
