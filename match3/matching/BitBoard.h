#pragma once

#include "match3/model/Coordinate.h"

namespace Gildrake
{

/// 32 cells of one type.
struct BitField
{
    int Type = 0;
    uint32_t Value = 0;

    explicit BitField(int type) : Type(type) {}
    bool IsSet(int index) const { return Value >> index & 1; }
    void SetBits(int index) { Value |= 1u << index; }
    void UnsetBits(int index) { Value &= ~(1u << index); }
};

/// Which cells of a board hold a thing of each type, one bit a cell. Cells are numbered row by row from below. A type has
/// Length / 32 + 1 words, one after the other.
class BitBoard
{
public:
    static constexpr int CHUNK_SIZE = 32;

    const int Width, Height;

    BitBoard(int width, int height, int capacity = 0) : Width(width), Height(height) { fields.reserve(size_t(capacity)); }

    int Length() const { return Width * Height; }
    int FieldLength() const { return Length() / CHUNK_SIZE + 1; } // the words of one type
    int ToIndex(int column, int row) const { return column + row * Width; }
    Coordinate ToCoordinate(int index) const { return {index % Width, index / Width}; }

    void CreateField(int type) { fields.insert(fields.end(), size_t(FieldLength()), BitField(type)); }

    /// The first word of the type, -1 for a type that was not created.
    int GetOffset(int type) const
    {
        const auto first = std::ranges::find(fields, type, &BitField::Type);
        return first == fields.end() ? -1 : int(first - fields.begin());
    }
    bool HasField(int type) const { return GetOffset(type) >= 0; }
    void ClearAllFields()
    {
        for (BitField& field : fields) field.Value = 0;
    }
    const BitField& GetField(int index) const { return fields.at(size_t(index)); }
    BitField& Field(int index) { return fields[size_t(index)]; } // for who knows that it is there
    void SetField(int index, const BitField& field) { fields.at(size_t(index)) = field; }

    // What the type does not have stays as it is, and is not set. A cell off the board throws.

    bool IsSet(int type, int index) const
    {
        const BitField* field = FieldOf(type, index);
        return field && field->IsSet(index % CHUNK_SIZE);
    }
    void SetBits(int type, int index)
    {
        if (BitField* field = FieldOf(type, index)) field->SetBits(index % CHUNK_SIZE);
    }
    void UnsetBits(int type, int index)
    {
        if (BitField* field = FieldOf(type, index)) field->UnsetBits(index % CHUNK_SIZE);
    }

    /// For every type that the first cell holds.
    void Move(int fromIndex, int toIndex);

    /// All types, the highest row of each first. With a path it is also added to that file.
    static std::string ToString(const BitBoard& source, const std::string& saveFilePath = {});

private:
    const BitField* FieldOf(int type, int index) const
    {
        if (index < 0 || index >= Length()) throw std::out_of_range(fmt::format("cell {} of {}", index, Length()));
        const int offset = GetOffset(type);
        return offset < 0 ? nullptr : &fields[size_t(offset + index / CHUNK_SIZE)];
    }
    BitField* FieldOf(int type, int index) { return const_cast<BitField*>(std::as_const(*this).FieldOf(type, index)); }
    static void SaveToFile(const std::string& filePath, const std::string& content);

    std::vector<BitField> fields;
};

}
