#pragma once

namespace DictionaryExtensions {

/// The value of a key in any map, or `defaultValue` where it has none.
template <class Map>
typename Map::mapped_type GetOrElse(const Map& dictionary, const typename Map::key_type& key,
                                    typename Map::mapped_type defaultValue = {}) {
    const auto found = dictionary.find(key);
    return found != dictionary.end() ? found->second : defaultValue;
}

}  // namespace DictionaryExtensions
