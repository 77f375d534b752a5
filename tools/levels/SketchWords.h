#pragma once

#include "match3/model/IGameInitializer.h"

/// How a sketch speaks of an entity: by a name, and the fields of its level record in which it differs from the usual one.
///
///     waffle durability=3        switch group=2        cannon color=red direction=left size=2x1 order=1
///     entity-lock entity=donut   boss_piece size=2x2   creator makes=muffin:durability=2
///
/// A blocker's name stands in its BlockerKind, those of pieces at the top of SketchWords.cpp. Every kind can also be called by its
/// EntityIndex in small letters, and have its display type set by look=2. Lists are written as JSON, without blanks.
class SketchWords
{
public:
    using Entity = Gildrake::Entity;
    using Words = std::vector<std::string>;

    /// Goals are about entities as the game's list of missions has them, all else begins as in the editor's palette.
    enum class Use { Board, Goal };

    explicit SketchWords(const Gildrake::IGameInitializer& game) : game(game) {}

    /// Both ways. Reading throws what is wrong; the entity is made as one that comes from a level file.
    Engine::Ref<Entity> Read(std::span<const std::string> words, Use use = Use::Board) const;
    std::string Write(const Entity& entity, Use use = Use::Board) const;

    /// The same in one word, with colons for blanks. Those of a word within it become semicolons.
    Engine::Ref<Entity> ReadWord(std::string_view word) const;
    std::string WriteWord(const Entity& entity) const;

    /// "name=value" for any record. Writing gives those fields that differ, each after a blank.
    void ReadField(Gildrake::Parameter& record, std::string_view word) const;
    std::string WriteFields(const Gildrake::Parameter& record, const Gildrake::Parameter& usual) const;

    /// The first of the game's missions about this kind and display type, or null.
    const Gildrake::Mission* UsualMission(Gildrake::EntityIndex index, int displayType) const;

    static Words Split(std::string_view text, char separator = ' ');
    static std::string Upper(std::string_view text);

private:
    Engine::Ref<Entity> Usual(Gildrake::EntityIndex index, int displayType, Use use) const;
    std::string WriteValue(const Engine::ValueType& type, const void* value) const;

    const Gildrake::IGameInitializer& game;
};
