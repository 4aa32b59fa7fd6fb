#pragma once

namespace Ombrin {

// A growing array whose storage and count its users see, for loops that run often. `buffer` is as long as the
// capacity; the items are the first `size` of it.
template <class T>
class OpenList {
public:
    std::vector<T> buffer;
    int size = 0;

    T& operator[](int index) { return buffer[static_cast<std::size_t>(index)]; }
    const T& operator[](int index) const { return buffer[static_cast<std::size_t>(index)]; }
    T* begin() { return buffer.data(); }
    T* end() { return buffer.data() + size; }

    void Add(T item) {
        GrowWhenFull();
        buffer[static_cast<std::size_t>(size++)] = std::move(item);
    }
    // Appends when the index is no place of the list.
    void Insert(int index, T item) {
        const int place = index < 0 || index > size ? size : index;
        Add(std::move(item));
        std::rotate(begin() + place, end() - 1, end());
    }
    bool Remove(const T& item) {
        const auto found = std::find(begin(), end(), item);
        const bool isFound = found != end();
        if (isFound)
            RemoveAt(static_cast<int>(found - begin()));
        return isFound;
    }
    void RemoveAt(int index) {
        if (index < 0 || index >= size)
            return;
        std::move(begin() + index + 1, end(), begin() + index);
        buffer[static_cast<std::size_t>(--size)] = T();
    }
    // The storage stays.
    void Clear() { size = 0; }
    // The storage goes too.
    void Release() {
        size = 0;
        std::vector<T>().swap(buffer);
    }
    void Trim() {
        buffer.resize(static_cast<std::size_t>(size));
        buffer.shrink_to_fit();
    }
    // The storage itself, trimmed.
    std::vector<T>& ToArray() {
        Trim();
        return buffer;
    }
    void AllocateMore() { buffer.resize(std::max<std::size_t>(buffer.size() * 2, 32)); }

protected:
    void GrowWhenFull() {
        if (static_cast<std::size_t>(size) == buffer.size())
            AllocateMore();
    }
};

template <class T>
class QuickList : public OpenList<T> {
public:
    explicit QuickList(int capacity = 8) { this->buffer.resize(static_cast<std::size_t>(capacity)); }

    int Count() const { return this->size; }
    void QuickClear() { this->Clear(); }
    void CopyFrom(const QuickList& list) {
        const auto count = static_cast<std::size_t>(list.size);
        if (this->buffer.size() < count)
            this->buffer.resize(std::max(this->buffer.size() * 2, count));
        std::copy_n(list.buffer.begin(), count, this->buffer.begin());
        this->size = list.size;
    }
};

template <class T>
class UBetterList : public OpenList<T> {
public:
    int IndexOf(const T& item) {
        const auto found = std::ranges::find(*this, item);
        return found == this->end() ? -1 : static_cast<int>(found - this->begin());
    }
    bool Contains(const T& item) { return IndexOf(item) >= 0; }
    // The last item; T's default when there is none.
    T Pop() {
        if (this->size == 0)
            return T();
        return std::exchange(this->buffer[static_cast<std::size_t>(--this->size)], T());
    }
    // `comparer` gives more than 0 when the left one has to come after the right one. Equal items keep their order.
    template <class Comparer>
    void Sort(Comparer comparer) {
        std::ranges::stable_sort(*this, [&](const T& a, const T& b) { return comparer(b, a) > 0; });
    }
};

}
