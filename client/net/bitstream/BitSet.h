#pragma once

namespace XjNetwork {

// A fixed number of bits. Copies share them: a change through one is seen by all.
class BitSet {
public:
    explicit BitSet(std::size_t numBits = 0) : Bits(std::make_shared<std::vector<bool>>(numBits)) {}

    std::size_t Size() const { return Bits->size(); }
    // These leave the other copies as they are.
    void Resize(std::size_t numBits) { Bits = std::make_shared<std::vector<bool>>(numBits); }
    void ResizeNoReset(std::size_t numBits, bool value = false) {
        Bits = std::make_shared<std::vector<bool>>(*Bits);
        Bits->resize(numBits, value);
    }

    // Throws outside the set; the changes ignore what lies there.
    bool Get(std::size_t bitIndex) const { return Bits->at(bitIndex); }
    void Set(std::size_t bitIndex, bool value = true) {
        if (bitIndex < Size())
            (*Bits)[bitIndex] = value;
    }
    void Clear(std::size_t bitIndex) { Set(bitIndex, false); }
    void SetAll() { Bits->assign(Size(), true); }
    void ClearAll() { Bits->assign(Size(), false); }
    void Flip() { Bits->flip(); }
    static bool GetFromUint(std::uint32_t number, std::size_t bitIndex) {
        return bitIndex < 32 && (number >> bitIndex & 1) != 0;
    }
    // The low bits of a number, the lowest first. Nothing where they do not fit.
    void SetUint(std::uint32_t number, std::size_t startIndex, std::size_t bitCount);

    // Combine the other set into this one; both have the same size.
    BitSet& operator&=(const BitSet& other) { return Combine(other, std::logical_and()); }
    BitSet& operator|=(const BitSet& other) { return Combine(other, std::logical_or()); }
    BitSet& operator^=(const BitSet& other) { return Combine(other, std::not_equal_to()); }

    // Whether the bits that both have are the same.
    bool CompareRestrict(const BitSet& other) const {
        const auto common = static_cast<std::ptrdiff_t>(std::min(Size(), other.Size()));
        return std::equal(Bits->begin(), Bits->begin() + common, other.Bits->begin());
    }
    bool operator==(const BitSet& other) const { return CompareRestrict(other); }
    // False for a set without bits.
    bool AllSet() const { return Size() > 0 && std::ranges::count(*Bits, false) == 0; }
    bool AllCleared() const { return Size() > 0 && std::ranges::count(*Bits, true) == 0; }
    const std::vector<bool>& GetVector() const { return *Bits; }

private:
    template <class Operation>
    BitSet& Combine(const BitSet& other, Operation operation) {
        for (std::size_t i = 0; i < Size(); ++i)
            (*Bits)[i] = operation(Get(i), other.Get(i));
        return *this;
    }

    std::shared_ptr<std::vector<bool>> Bits;
};

inline void BitSet::SetUint(std::uint32_t number, std::size_t startIndex, std::size_t bitCount) {
    if (startIndex > Size() || bitCount > Size() - startIndex)
        return;
    for (std::size_t i = 0; i < bitCount; ++i)
        Set(startIndex + i, GetFromUint(number, i));
}

}
