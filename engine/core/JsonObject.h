/*
 * Keeps name and value pairs in a linked list in order of insertion, and adds a hash index from
 * name to list position once they number more than eight. Lookups by name end in Find; new members
 * go through emplace, which leaves the value already there when a name comes again. The index
 * borrows the names from the list nodes, so code that removes or replaces nodes has to deal with
 * the index too.
 */
#pragma once

#include <list>
#include <stdexcept>
#include <string_view>
#include <unordered_map>
#include <utility>

namespace Engine {

/// The members of a JSON object, in the order in which they came. A name is found as quickly among
/// many as among few: servers decide how many there are. For `Json` only.
template <class Key, class T, class, class Allocator>
class JsonObject : public std::list<std::pair<const Key, T>, Allocator> {
    using List = std::list<std::pair<const Key, T>, Allocator>;

public:
    using key_type = Key;
    using mapped_type = T;
    using key_compare = std::equal_to<>;
    using typename List::const_iterator;
    using typename List::iterator;
    using typename List::size_type;
    using typename List::value_type;

    JsonObject() = default;
    // The index can't be copied along: its iterators and names would point into the nodes of
    // `other`.
    JsonObject(const JsonObject& other) : List(other) { IndexAll(); }
    JsonObject(JsonObject&& other) noexcept { swap(other); }
    template <class It>
    JsonObject(It first, It last) {
        insert(first, last);
    }
    // Taken by value: a copy is complete before anything here changes, and the old members leave
    // with the parameter.
    JsonObject& operator=(JsonObject other) noexcept {
        swap(other);
        return *this;
    }
    void swap(JsonObject& other) noexcept {
        // Swapping lists moves no nodes, so the iterators and names in each index still hold for
        // the list they go with.
        List::swap(other);
        index_.swap(other.index_);
    }

    template <class Name>
    iterator find(const Name& name) {
        return Find(*this, name);
    }
    template <class Name>
    const_iterator find(const Name& name) const {
        return Find(*this, name);
    }
    template <class Name>
    size_type count(const Name& name) const {
        return find(name) != this->end();
    }
    template <class Name>
    T& at(const Name& name) {
        return Need(find(name));
    }
    template <class Name>
    const T& at(const Name& name) const {
        return Need(find(name));
    }
    template <class Name>
    T& operator[](Name&& name) {
        // A missing name gets a default value; for a known one the `T()` is dropped. The reference
        // stays good while other members are added, since list nodes don't move.
        return emplace(std::forward<Name>(name), T()).first->second;
    }

    template <class Name>
    std::pair<iterator, bool> emplace(Name&& name, T value) {
        if (const iterator known = find(name); known != this->end())
            return {known, false};
        List::emplace_back(std::forward<Name>(name), std::move(value));
        // In a growing object the ninth member brings an index of all nine; from the tenth on just
        // the new one is added.
        if (this->size() == Few + 1)
            IndexAll();
        else if (this->size() > Few)
            Index(std::prev(this->end()));
        return {std::prev(this->end()), true};
    }
    std::pair<iterator, bool> insert(value_type value) {
        return emplace(value.first, std::move(value.second));
    }
    template <class It>
    void insert(It first, It last) {
        for (; first != last; ++first)
            insert(*first);
    }

    iterator erase(const_iterator member) {
        // Must come first, as the name lies in the node that the next line frees.
        index_.erase(member->first);
        return List::erase(member);
    }
    iterator erase(const_iterator first, const_iterator last) {
        while (first != last)
            first = erase(first);
        // Removes nothing: it turns the const_iterator into the iterator to return.
        return List::erase(last, last);
    }
    // Without the constraint this template would be the better match for a plain iterator, which
    // has to be converted for the overload above.
    template <class Name>
    requires std::is_convertible_v<Name, std::string_view> size_type erase(const Name& name) {
        const iterator member = find(name);
        if (member == this->end())
            return 0;
        erase(member);
        return 1;
    }
    void clear() {
        index_.clear();
        List::clear();
    }

private:
    static constexpr size_type Few = 8;  // so many are looked through without an index

    // The key is a view of the name in the node, not a copy. A name that is already indexed is
    // left alone.
    void Index(iterator member) { index_.emplace(member->first, member); }
    void IndexAll() {
        if (this->size() > Few)
            for (iterator member = this->begin(); member != this->end(); ++member)
                Index(member);
    }

    template <class Self>
    static auto Find(Self& self, std::string_view name) -> decltype(self.begin()) {
        if (!self.index_.empty()) {
            const auto found = self.index_.find(name);
            return found == self.index_.end() ? self.end() : found->second;
        }
        auto member = self.begin();
        while (member != self.end() && member->first != name)
            ++member;
        return member;
    }
    // Whether the value is const follows from the iterator, so both versions of `at` can use this.
    template <class It>
    auto& Need(It member) const {
        if (member == this->end())
            throw std::out_of_range("key not found");
        return member->second;
    }

    std::unordered_map<std::string_view, iterator> index_;  // empty, or all members
};

}  // namespace Engine
