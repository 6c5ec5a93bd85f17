#pragma once

#include <map>
#include <string>

/// English names of stars by their tags, such as "hr127989" for Betelgeuse.
const std::map<std::string, std::string>& StarNames();
