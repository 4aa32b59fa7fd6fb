#pragma once

#include "devserver/web/HttpServer.h"

// One address of a web server, and who answers there.
struct EndPoint {
    // A path; one that ends with "/" stands for everything below it.
    std::string path;
    HttpServer::Handler answer;
};

// Answers by the first row that fits, and with 404 where none does:
//
//     HttpServer server(ByEndPoint({{"/time", TellTime}, {"/packages/", SendPackage}}));
HttpServer::Handler ByEndPoint(std::vector<EndPoint> endPoints);

// The values of "a=1&b=2" by their keys, decoded.
std::map<std::string, std::string> ReadQuery(const std::string& query);
