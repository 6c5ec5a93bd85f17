/*
 * Measures the card's time with a ring of four queries. Begin collects the answer of the query it
 * is about to reuse, which was started four calls earlier, and End closes the running one. Take
 * hands out the mean and starts a new sum.
 */
#include "engine/render/CardTimer.h"

#include <utility>

#include "engine/render/CardState.h"

namespace Engine {

void CardTimer::Begin() {
    if (!CardState::Current())
        return;
    CardName<CardKind::Query>& query = queries_[next_];
    // False in the first round, and again in a new context, where the old names are void.
    if (query) {
        uint64_t nanoseconds;
        glGetQueryObjectui64v(query.Get(), GL_QUERY_RESULT, &nanoseconds);
        seconds_ += static_cast<double>(nanoseconds) * 1e-9;
        ++answers_;
    } else {
        uint32_t name;
        glCreateQueries(GL_TIME_ELAPSED, 1, &name);
        query = CardName<CardKind::Query>(name);
    }
    glBeginQuery(GL_TIME_ELAPSED, query.Get());
    next_ = (next_ + 1) % queries_.size();
    running_ = true;
}

void CardTimer::End() {
    // Ending a query that was never begun is an OpenGL error.
    if (std::exchange(running_, false) && CardState::Current())
        glEndQuery(GL_TIME_ELAPSED);
}

double CardTimer::Take() {
    const int answers = std::exchange(answers_, 0);
    const double seconds = std::exchange(seconds_, 0);
    return answers ? seconds / answers : 0;
}

}  // namespace Engine
