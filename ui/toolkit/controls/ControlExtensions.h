#pragma once

#include <string_view>

#include "engine/scene/Node.h"
#include "ui/toolkit/controls/Control.h"

/// Finds what lies below a control by the names of the nodes.
namespace Corvane::Interface::ControlExtensions {

/// The first node of that name, level by level; null when there is none.
Engine::Node* FindByLevel(const Engine::Node& node, std::string_view name);

/// An error line: the template lacks a child that its control needs.
void ReportMissing(const Control& control, std::string_view childName);
[[noreturn]] void ThrowMissing(const Control& control, std::string_view childName,
                               const std::type_info& wanted);
/// Of the parts that a template sets by their fields' names the first that isn't there; null when
/// all are.
const char* FirstMissing(
    std::initializer_list<std::pair<const char*, const Engine::Object*>> parts);

/// "Name" or "A/B" below the control's node. Null when the node or its component is missing;
/// `canBeMissing` is for readers only.
template <class T>
T* GetChild(const Control& control, std::string_view childName, bool /*canBeMissing*/ = false) {
    const Engine::Node* node = control.GetNode()->Find(childName);
    return node ? node->Get<T>() : nullptr;
}

/// The same, where a class can't do without it: throws an ArgumentError when it is missing.
template <class T>
T& NeedChild(const Control& control, std::string_view childName) {
    if (T* child = GetChild<T>(control, childName))
        return *child;
    ThrowMissing(control, childName, typeid(T));
}

/// Null also when the first node of that name, level by level, has no such component.
template <class T>
T* GetChildRecursively(const Control& control, std::string_view childName) {
    const Engine::Node* node = FindByLevel(*control.GetNode(), childName);
    return node ? node->Get<T>() : nullptr;
}

}  // namespace Corvane::Interface::ControlExtensions
