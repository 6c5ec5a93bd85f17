/*
 * Turns ".template.json" files into node trees and puts copies of such trees, or of living nodes,
 * into a scene. The loader steps a TreeReader to its end, and the Template then owns the detached
 * root. Instantiate makes a detached TreeCopy first and attaches it last, so the fields are filled
 * before the nodes come to life.
 */
#include "engine/assets/Template.h"

#include "engine/assets/Resources.h"
#include "engine/assets/TreeCopy.h"
#include "engine/assets/TreeReader.h"
#include "engine/scene/Scene.h"

namespace Engine {

namespace {

Ref<Asset> LoadTemplate(const AssetFile& file) {
    if (!file.part.empty())
        return nullptr;
    TreeReader reader(file.library, file.library.Describe(file.file), ParseJson(file.bytes),
                      TreeReader::Kind::Template);
    while (reader.Step()) {
    }
    const Ref<Template> made = reader.TakeTemplate();
    // A nameless root is called after its file: "Ships/Probe" gives "Probe". Without a slash,
    // rfind returns npos, and npos + 1 wraps to 0, which keeps the whole path.
    if (made && made->Root().Name().empty())
        made->Root().SetName(file.path.substr(file.path.rfind('/') + 1));
    return made;
}

const bool registered = Resources::RegisterKind(".template.json", LoadTemplate, LoadOn::MainThread);

}  // namespace

Template::Template(Node* root, std::unordered_set<const Node*> ownLayers)
    : root_(root), ownLayers_(std::move(ownLayers)) {}

// The tree is in no scene that would end it, so the template has to.
Template::~Template() {
    DestroyNow(root_.Get());
}

Node* Instantiate(const Ref<Template>& original, Node* parent) {
    return Instantiate(original ? &original->Root() : nullptr, parent);
}

Node* Instantiate(const Node* original, Node* parent) {
    if (!original)
        return nullptr;
    Node& copy = TreeCopy(*original, original->Name() + "(Clone)").Root();
    if (parent)
        Node::Attach(copy, *parent);
    else
        Node::Attach({&copy}, Scene::Active());
    return &copy;
}

}  // namespace Engine
