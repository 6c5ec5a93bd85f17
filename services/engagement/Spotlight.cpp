/*
 * Refuses each request to the search index by calling the completion with false before the method
 * returns; items and identifiers aren't looked at.
 */
#include "services/engagement/Spotlight.h"

#include "engine/runtime/Application.h"

ENGINE_REGISTER(Corvane::Spotlight, "Corvane.Spotlight")

namespace Corvane {

void Spotlight::Describe(Engine::ClassBuilder<Spotlight>&) {}

namespace {

// A caller without interest may pass an empty completion; calling an empty std::function would
// throw.
void Refuse(const Spotlight::Completion& completion) {
    if (completion)
        completion(false);
}

}  // namespace

// Called for each Item that is made without a Domain of its own.
std::string Spotlight::Item::DefaultDomain() {
    return Engine::Application::BundleId() + ".searchobjects";
}

bool Spotlight::CheckAvailability(const Completion& completion) {
    Refuse(completion);
    return false;
}

void Spotlight::IndexItems(const std::vector<Item>&, const Completion& completion) {
    Refuse(completion);
}

void Spotlight::DeleteItems(const std::vector<std::string>&, const Completion& completion) {
    Refuse(completion);
}

void Spotlight::DeleteAllItems(const Completion& completion) {
    Refuse(completion);
}

}  // namespace Corvane
