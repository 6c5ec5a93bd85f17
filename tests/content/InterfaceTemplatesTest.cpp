/*
 * Makes the interface's templates one after another in a running engine, lays them out and looks
 * for absent textures, parts on a wrong layer and logged errors. InterfaceTemplates collects the
 * paths from the resource folder, so a new template is covered without a change here. Further
 * tests check the depth of list headers and look up the style keys. Paths are relative, so the
 * tests must run from the folder that holds "content".
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"
#include "foundation/threads/Dispatcher.h"
#include "services/online/StatesProvider.h"
#include "services/online/news/NewsFeedProvider.h"
#include "sky/model/Objects.h"
#include "sky/studio/SkyStandIn.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/drawing/SpriteBase.h"

using namespace Engine;
using Corvane::Interface::Control;
using Corvane::Interface::SpriteBase;

namespace fs = std::filesystem;

namespace {

const fs::path Resource = "content/resources";

// Gives paths in the form that Resources::Load takes, relative and without the suffix:
// "Templates/Interface/Header.template.json" becomes "Templates/Interface/Header". Templates in a
// Parts folder are left out. Directory order isn't specified, so sorting keeps the order of the
// run the same everywhere.
std::vector<std::string> InterfaceTemplates() {
    std::vector<std::string> paths;
    for (const auto& entry : fs::recursive_directory_iterator(Resource / "Templates/Interface")) {
        const std::string path = fs::relative(entry.path(), Resource).string();
        const size_t end = path.find(".template.json");
        if (end != path.npos && path.find("/Parts/") == path.npos)
            paths.push_back(path.substr(0, end));
    }
    std::sort(paths.begin(), paths.end());
    return paths;
}

/// Those of the interface's art that don't exist at all five scales.
std::set<std::string> MissingTextures(const Node& node) {
    std::set<std::string> missing;
    for (const SpriteBase* sprite : node.GetAllInChildren<SpriteBase>(true)) {
        if (sprite->textureName.empty())
            continue;
        const std::string path = sprite->textureFolder + "/" + sprite->textureName;
        for (const char* scale : {"@1", "@1.5", "@2", "@3", "@4"}) {
            if (!fs::exists(Resource / (path + scale + ".png")))
                missing.insert(path + scale);
        }
    }
    return missing;
}

/// Alerts and title bars are drawn over lists; a part on another layer would lie below them.
std::set<std::string> NodesBesideTheirLayer(const Node& root) {
    std::set<std::string> nodes;
    for (const Control* control : root.GetAllInChildren<Control>(true)) {
        if (control->GetNode()->Layer() != root.Layer())
            nodes.insert(control->GetNode()->Path());
    }
    return nodes;
}

}  // namespace

// Error lines, such as those about colours and sizes that the style table lacks, fail the test.
TEST(InterfaceTemplates, EachCanBeMadeAndLaidOut) {
    Options options;
    options.profile = "phone";
    options.frameTime = 0.02;
    Runtime runtime(options);
    runtime.Step();
    // Some screens ask what is selected, and when.
    Corvane::Sky::Objects::Instance().FillSolarObjects();
    // Nothing refers to it by name, but it has to live until the loop ends; a temporary would be
    // gone after this line.
    const Corvane::Sky::SkyStandIn sky;
    Corvane::Dispatcher::Instance()->Ensure();
    using namespace Corvane::Service;
    NewsFeed::NewsFeedProvider::Instance()->Init(std::make_shared<StatesProvider>());
    auto* screen = Node::Create("Interface")->Add<Control>();
    screen->Anchor = {Corvane::Interface::anchor::BOTH_SIDE, Corvane::Interface::anchor::BOTH_SIDE};
    const auto paths = InterfaceTemplates();
    // Without this a moved or empty folder would leave the loop nothing to do, and the test would
    // pass.
    EXPECT_GT(paths.size(), 40u);
    for (const std::string& path : paths) {
        // A new capture for each template, so that an error is reported with the path that caused
        // it.
        Log::Capture log;
        Node* node = Instantiate(Resources::Load<Template>(path), screen->GetNode());
        // Ends the whole test rather than noting a failure, as the lines below use the node.
        ASSERT_TRUE(node) << path;
        Corvane::Interface::UIUtils::ApplyStyles(node);
        EXPECT_THAT(MissingTextures(*node), testing::IsEmpty()) << path;
        EXPECT_NE(node->Layer(), Layers::Number("World")) << path;
        if (node->Layer() == Layers::Number("Navigation")) {
            EXPECT_THAT(NodesBesideTheirLayer(*node), testing::IsEmpty()) << path;
        }
        // The second layout comes after a frame has run, so it also meets what the controls
        // changed in that frame.
        for (int i = 0; i < 2; ++i) {
            screen->Layout(nullptr);
            runtime.Step();
        }
        // Destroyed before the log is read, so errors from taking the template down count too, and
        // the next one finds the screen without it.
        DestroyNow(node);
        EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty()) << path;
    }
}

// Rows pass below them.
TEST(InterfaceTemplates, ListHeadersLieBeforeTheirList) {
    for (const char* name : {"Header", "HeaderWithComment"}) {
        const auto header = Resources::Load<Template>(std::string("Templates/Interface/") + name);
        EXPECT_LT(header->Root().LocalPosition().z, 0) << name;
    }
}

// Gathers keys from a fixed list, the planet table and the kinds of object, then asks for each.
// The values aren't looked at: a key that the table lacks logs an error, and that is the failure.
TEST(InterfaceStyles, HaveWhatTheCodeAsksFor) {
    const Styles& styles = Styles::Instance();
    std::vector<std::string> colors = {"HrefColor",
                                       "linkColor",
                                       "MainInterface",
                                       "MainInterfaceDisabled",
                                       "cellTextColor",
                                       "cellBottomTextColor",
                                       "cellDarkTextColor",
                                       "infoSelectedSectionTextColor",
                                       "infoUnselectedSectionTextColor",
                                       "oddRowColor",
                                       "evenRowColor",
                                       "objectInteriorLine",
                                       "object",
                                       "FilterColor",
                                       "starMultiplier",
                                       "lineSelectedColor",
                                       "dotSelectedColor",
                                       "objectSatelliteSprite",
                                       "HowToTitleColor",
                                       "HowToTextColor",
                                       "FAQDefaultColor",
                                       "FAQContentColor",
                                       "objectColorDefault",
                                       "objectColorNinth"};
    std::ifstream planets("content/catalog/planets.tsv");
    for (std::string line; std::getline(planets, line);) {
        if (!line.starts_with('#') && !line.starts_with("id")) {
            // The name is the second column. In a line that starts "3", tab, "Earth", tab, it
            // begins at 2 and the next tab is at 7, so five characters are taken and the key is
            // "objectColorEarth".
            const size_t name = line.find('\t') + 1;
            colors.push_back("objectColor" + line.substr(name, line.find('\t', name) - name));
        }
    }
    // 24 keys from the list above and 36 from the table. A row added to or taken from the table
    // changes this number.
    EXPECT_EQ(colors.size(), 60u);
    for (const char* kind :
         {"Planet", "Star", "Constellation", "DSO", "Meteor", "Satellite", "Mission"}) {
        // Each kind needs a colour and a size, such as "objectPlanetText" and
        // "objectPlanetTextSize".
        colors.push_back(std::string("object") + kind + "Text");
        styles.FontSizeByKey(std::string("object") + kind + "TextSize");
    }
    for (const std::string& key : colors)
        styles.ColorByKey(key);
}
