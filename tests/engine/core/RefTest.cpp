#include "engine/core/Ref.h"

#include <gtest/gtest.h>

#include <thread>

using namespace Engine;

namespace {

struct IGreeter {
    virtual ~IGreeter() = default;
    virtual int Greet() = 0;
};

struct Picture : Asset, IGreeter {
    explicit Picture(int* deaths) : deaths(deaths) {}
    ~Picture() override { ++*deaths; }
    int Greet() override { return 5; }
    int* deaths;
};

}  // namespace

TEST(Ref, TheLastOneFreesAnAsset) {
    int deaths = 0;
    Ref<Picture> first = Make<Picture>(&deaths);
    Ref<IGreeter> second = first;
    first = nullptr;
    EXPECT_EQ(second->Greet(), 5);
    EXPECT_EQ(deaths, 0);
    second = nullptr;
    EXPECT_EQ(deaths, 1);
}

TEST(Ref, ReadsNullAfterDestruction) {
    int deaths = 0;
    const Ref<Picture> picture = Make<Picture>(&deaths);
    const Ref<IGreeter> greeter(static_cast<IGreeter*>(picture.Get()));
    Destroy(picture.Get());
    EXPECT_EQ(deaths, 1);
    EXPECT_EQ(picture, Ref<Picture>());
    EXPECT_FALSE(greeter);
    EXPECT_THROW(greeter->Greet(), NullReferenceError);
}

TEST(Ref, AnAssetGivenUpOnAnotherThreadWaitsForTheMainThread) {
    int deaths = 0;
    Ref<Picture> picture = Make<Picture>(&deaths);
    std::thread([last = std::move(picture)]() mutable { last = nullptr; }).join();
    EXPECT_EQ(deaths, 0);
    Object::FreeReleased();
    EXPECT_EQ(deaths, 1);
}
