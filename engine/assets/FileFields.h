#pragma once

#include <string>

#include "engine/core/Classes.h"

namespace Engine {

class AssetLibrary;

/// Reads the fields of a file in a library. Every fault becomes an error line
/// "FILE: NODE: FIELD: FAULT", and what can be read is read.
class FileFields : public FieldReader {
public:
    /// `file` is its name for messages.
    FileFields(AssetLibrary& library, std::string file);

    /// The asset behind a path; "./name" is one of the same library.
    Ref<Object> Find(const std::string& text, const WantedType& wanted) override;

protected:
    /// The node whose values follow; empty for none.
    void SetWhere(std::string node) { where_ = std::move(node); }
    void Report(const std::string& place, const std::string& fault) override;

private:
    AssetLibrary& library_;
    std::string file_;
    std::string where_;
};

}  // namespace Engine
