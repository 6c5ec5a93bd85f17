/*
 * Sends one web request as a coroutine and reports its stages to the callback: Sended first, then
 * Received followed by the parser, or Failed with the error text.
 */
#include "resources/net/BaseConnectionPool.h"

#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/web/WebRequest.h"

namespace Corvane {

using Engine::Routine;

Routine BaseConnectionPool::SendRequest(std::string serverURL, std::string message,
                                        CompleteDelegate complete, ParseDelegate parse) {
    return SendRequest(
        std::move(serverURL),
        {{"Accept", "*/*"}, {"Content-Type", "application/octet-stream"}, {"Pragma", "no-cache"}},
        std::move(message), std::move(complete), std::move(parse));
}

// The arguments are taken by value because the coroutine can outlive those of the caller while it
// waits.
Routine BaseConnectionPool::SendRequest(std::string serverURL, Headers headers, std::string message,
                                        CompleteDelegate complete, ParseDelegate parse) {
    using Engine::WebMethod;
    complete(RequestStatus::Sended, {});
    // The method is chosen before the message is moved into the body, which leaves its content
    // unspecified.
    Engine::WebRequest request(message.empty() ? WebMethod::Get : WebMethod::Post, serverURL);
    for (const auto& [name, value] : headers) {
        try {
            request.SetHeader(name, value);
        } catch (const Engine::ArgumentError& error) {
            Engine::Log::Exception("SendRequest", error);  // The others still go out.
        }
    }
    // Also set for a GET, then with an empty text.
    request.SetBody(std::move(message));
    if (co_await request.Send()) {
        complete(RequestStatus::Received, {});
        parse(request.Text(), complete);
    } else {
        Engine::Log::Error("SendRequest error: " + request.Error());
        complete(RequestStatus::Failed, {{"error", request.Error()}});
    }
}

}  // namespace Corvane
