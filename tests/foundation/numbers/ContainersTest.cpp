/*
 * Tests small containers: two caches, a graph built from pairs, a deque with lasting indices and a
 * map lookup with a default. The cache tests count how often the function runs, which tells a
 * remembered result from a new one. Cache keeps one result and goes by the parameter, while
 * CacheEx keeps one for each object until the parameter changes.
 */
#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "foundation/numbers/Cache.h"
#include "foundation/numbers/CacheEx.h"
#include "foundation/numbers/DictionaryExtensions.h"
#include "foundation/numbers/Graph.h"
#include "foundation/numbers/IndexedDeque.h"

using namespace Corvane::MathLib;

TEST(Cache, RemembersOneResultForAParameter) {
    int calls = 0;
    Cache<int, int, int> cache([&](int object, int parameter) {
        ++calls;
        return object * 100 + parameter;
    });
    // The remembered parameter starts at 0, so asking for 0 first returns the initial result, 0,
    // and runs nothing.
    EXPECT_EQ(cache.CachedData(7, 0), 0);
    EXPECT_EQ(calls, 0);
    EXPECT_EQ(cache.CachedData(7, 1), 701);
    // The object isn't compared: 8 gets the result of 7, as the parameter is still 1.
    EXPECT_EQ(cache.CachedData(8, 1), 701);
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(cache.IsNew(9, 0));
    EXPECT_FALSE(cache.IsNew(9, 0));
    EXPECT_EQ(cache.CachedData(9, 1), 900);
}

TEST(CacheEx, RemembersEachObjectUntilTheParameterChanges) {
    int calls = 0;
    const int a = 1, b = 2;
    CacheEx<const int*, int, int> cache([&](const int* object, int frame) {
        ++calls;
        return *object * 100 + frame;
    });
    // Going from 5 to 6 forgets both objects, so b has to be worked out again as well and the
    // calls rise from 2 to 4.
    const struct {
        const int* object;
        int frame, result, calls;
    } steps[] = {{&a, 5, 105, 1}, {&a, 5, 105, 1}, {&b, 5, 205, 2},
                 {&a, 6, 106, 3}, {&b, 6, 206, 4}, {&b, 6, 206, 4}};
    for (const auto& [object, frame, result, expectedCalls] : steps) {
        EXPECT_EQ(cache.CachedData(object, frame), result);
        EXPECT_EQ(calls, expectedCalls);
    }
    EXPECT_FALSE(cache.IsNew(&a, 6));
    EXPECT_TRUE(cache.IsNew(&a, 7));
    cache.Invalidate();
    EXPECT_TRUE(cache.IsNew(&a, 7));
}

TEST(CacheEx, ForgetsACallThatFails) {
    bool fails = true;
    CacheEx<int, int, int> cache([&](int, int) {
        if (fails)
            throw Engine::ArgumentError("not yet");
        return 5;
    });
    // The failed call must leave no entry, or the next one would return a result that was never
    // worked out.
    EXPECT_THROW(cache.CachedData(1, 1), Engine::ArgumentError);
    fails = false;
    EXPECT_EQ(cache.CachedData(1, 1), 5);
}

TEST(Graph, FindsNeighboursBothWays) {
    const Graph<char> graph(std::vector<std::pair<char, char>>{{'A', 'B'}, {'B', 'C'}, {'A', 'C'}});
    EXPECT_EQ(graph.vertices, (std::vector<char>{'A', 'B', 'C'}));
    // 1 follows the pairs forwards, -1 backwards and 0 both ways. Neighbours come in the order of
    // the pairs, hence B before A for C.
    EXPECT_EQ(graph.Neighbour('A', 1), (std::vector<char>{'B', 'C'}));
    EXPECT_EQ(graph.Neighbour('C', -1), (std::vector<char>{'B', 'A'}));
    EXPECT_EQ(graph.Neighbour('B', 0), (std::vector<char>{'A', 'C'}));
}

TEST(IndexedDeque, KeepsIndicesWhileItsWindowMoves) {
    IndexedDeque<double> deque;
    deque.AddLast(1.5);
    deque.AddFirst(0.5);
    // AddFirst takes the index below, so 1.5 stays at 0, and it is still there once 0.5 is
    // removed.
    EXPECT_EQ(deque.FirstIndex(), -1);
    EXPECT_EQ(deque[0], 1.5);
    deque.RemoveFirst();
    EXPECT_EQ(deque[0], 1.5);
    EXPECT_THROW(deque[-1], Engine::IndexError);
    EXPECT_THROW(deque[1], Engine::IndexError);
    deque.RemoveLast();
    EXPECT_THROW(deque.RemoveFirst(), Engine::IndexError);
    EXPECT_EQ(deque.FirstIndex(), 0);
    deque.SetFirstIndex(10);
    // In an empty deque the value lands on the set index itself, 10, and not on 9.
    deque.AddFirst(3);
    EXPECT_EQ(deque[10], 3);
    // Clear takes the first index back to 0 as well.
    deque.Clear();
    EXPECT_EQ(deque.FirstIndex(), 0);
}

TEST(DictionaryExtensions, AnswersTheDefaultForAMissingKey) {
    // The map is const, so the lookup can't insert the missing key as operator[] would.
    const std::map<std::string, int> map{{"a", 1}};
    EXPECT_EQ(DictionaryExtensions::GetOrElse(map, "a", 5), 1);
    EXPECT_EQ(DictionaryExtensions::GetOrElse(map, "b", 5), 5);
}
