/*
 * Stores places and categories as binary records and defines their sort orders. Save and Load must
 * keep the same field order, since the records carry no field names or version.
 */
#include "sky/render/atlas/FeatureData.h"

#include "engine/culture/Culture.h"
#include "sky/render/atlas/BinaryFile.h"

namespace Corvane::Sky {

void FeatureData::Save(BinaryWriter& writer) const {
    // With an empty name a record takes 29 bytes: five floats, a length byte, a float and an
    // integer.
    for (const float number : {lat, lon, loc.x, loc.y, loc.z})
        writer.Write(number);
    writer.Write(name);
    writer.Write(realSize);
    writer.Write(kind);
}

FeatureData FeatureData::Load(BinaryReader& reader) {
    FeatureData feature;
    for (float* number :
         {&feature.lat, &feature.lon, &feature.loc.x, &feature.loc.y, &feature.loc.z})
        *number = reader.Read<float>();
    feature.name = reader.ReadText();
    feature.realSize = reader.Read<float>();
    feature.kind = reader.Read<int32_t>();
    // The drawn width isn't stored, so it is marked as unknown.
    feature.drawSize = -1;
    return feature;
}

void Category::Save(BinaryWriter& writer) const {
    // Neither `index` nor `fdIndexes` is written; a loaded category has 0 and an empty list.
    writer.Write(name);
    writer.Write(code);
}

Category Category::Load(BinaryReader& reader) {
    Category category;
    category.name = reader.ReadText();
    category.code = reader.ReadText();
    return category;
}

bool FeatureComparer(const FeatureData& a, const FeatureData& b) {
    // "Z" of kind 0 comes before "A" of kind 1. Names follow the current culture, so their order
    // can differ between languages.
    return a.kind != b.kind ? a.kind < b.kind
                            : Engine::Culture::Current().Compare(a.name, b.name) < 0;
}

bool CategoryComparer(const Category& a, const Category& b) {
    return Engine::Culture::Current().Compare(a.name, b.name) < 0;
}

}  // namespace Corvane::Sky
