#pragma once

#include <functional>
#include <string>

#include "engine/math/Color.h"
#include "engine/scene/Node.h"

/// Brings the values of a style table to the controls of a tree, inactive ones too. A null node is
/// left alone.
namespace Corvane::Interface::UIUtils {

using ColorByKeyFunction = std::function<Engine::Color(const std::string&)>;
using FontSizeByKeyFunction = std::function<int(const std::string&)>;

inline constexpr const char* HREF_COLOR_TAG = "HrefColor";

/// The colour of every control with a `colorTag`. It is drawn after the next layout.
void ColorizeRecursively(Engine::Node* node, const ColorByKeyFunction& colorByKey);
/// The base character size of every text with a `characterSizeTag`.
void ChangeFontRecursively(Engine::Node* node, const FontSizeByKeyFunction& fontSizeByKey);
void ChangeStyleRecursively(Engine::Node* node, const ColorByKeyFunction& colorByKey,
                            const FontSizeByKeyFunction& fontSizeByKey);
/// With the program's style table.
void ApplyStyles(Engine::Node* node);

/// A new copy of a template, in the program's style. Throws an ArgumentError when there is no such
/// template.
Engine::Node* MakeStyledNode(const std::string& templateName);
/// The same below a parent, on its layer.
Engine::Node* AddStyled(Engine::Node& parent, const std::string& templateName);
[[noreturn]] void ThrowWrongClass(const std::string& templateName, const std::type_info& wanted);
/// The same; throws also when its root is no T.
template <class T>
T* MakeStyled(const std::string& templateName) {
    Engine::Node* node = MakeStyledNode(templateName);
    if (T* control = node->Get<T>())
        return control;
    Engine::Destroy(node);
    ThrowWrongClass(templateName, typeid(T));
}

/// Puts the words of all links ("<a …>words</a>") into the links' colour.
std::string ColorizeHrefs(const std::string& text, const ColorByKeyFunction& colorByKey);

}  // namespace Corvane::Interface::UIUtils
