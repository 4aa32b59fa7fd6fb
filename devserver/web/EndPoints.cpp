/*
 * Finds the handler for a request's path and splits queries into decoded keys and values.
 */
#include "devserver/web/EndPoints.h"

#include "engine/base/Address.h"
#include "engine/base/Text.h"

HttpServer::Handler ByEndPoint(std::vector<EndPoint> endPoints) {
    return [endPoints = std::move(endPoints)](const HttpRequest& request) {
        // The first match wins, so a narrower path has to stand before a wider one.
        for (const auto& [path, answer] : endPoints) {
            // A path that ends with a slash takes all below it; others must match exactly.
            if (path.ends_with('/') ? request.path.starts_with(path) : request.path == path)
                return answer(request);
        }
        return HttpAnswer{.status = 404};
    };
}

std::map<std::string, std::string> ReadQuery(const std::string& query) {
    std::map<std::string, std::string> values;
    for (const std::string_view pair : engine::Split(query, '&')) {
        // Without an equals sign the whole pair is the key and its value is empty.
        const std::size_t equals = std::min(pair.find('='), pair.size());
        // A key that comes twice keeps its first value: "a=1&a=2" gives 1.
        values.emplace(engine::DecodeComponent(pair.substr(0, equals)),
                       engine::DecodeComponent(pair.substr(std::min(equals + 1, pair.size()))));
    }
    return values;
}
