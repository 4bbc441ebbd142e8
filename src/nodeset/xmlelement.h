#pragma once

#include <QDomDocument>
#include <QString>

struct _xmlNode;

/// An element of an XmlDocument, which must outlive it. Cheap to copy.
class XmlElement
{
public:
    XmlElement() = default;
    explicit XmlElement(const _xmlNode *node)
        : m_pNode(node)
    {}

    [[nodiscard]] bool isNull() const { return !m_pNode; }
    /// Whether the element has the name, without its prefix.
    [[nodiscard]] bool isNamed(const char *name) const;
    [[nodiscard]] bool isIn(const QString &xmlNamespace) const;
    [[nodiscard]] QString name() const;
    /// All text inside the element.
    [[nodiscard]] QString text() const;

    [[nodiscard]] bool hasAttribute(const char *name) const;
    /// The default when the element lacks the attribute.
    [[nodiscard]] QString attribute(const char *name, const QString &defaultValue = {}) const;
    /// "true" and "1" are true.
    [[nodiscard]] bool boolAttribute(const char *name, bool defaultValue) const;

    /// Null when there is none.
    [[nodiscard]] XmlElement firstChild() const;
    [[nodiscard]] XmlElement firstChild(const char *name) const;
    [[nodiscard]] XmlElement nextSibling() const;

    /// The child elements, for a range-based loop.
    class Iterator;
    [[nodiscard]] Iterator begin() const;
    [[nodiscard]] Iterator end() const;

    /// A copy with everything inside it, as a document of its own. A namespace replaces those of
    /// all its elements, or only the one that is named.
    [[nodiscard]] QDomDocument toDocument(const QString &xmlNamespace = {},
                                          const QString &replaced = {}) const;

private:
    const _xmlNode *m_pNode = nullptr;
};

class XmlElement::Iterator
{
public:
    explicit Iterator(XmlElement element)
        : m_element(element)
    {}
    XmlElement operator*() const { return m_element; }
    Iterator &operator++()
    {
        m_element = m_element.nextSibling();
        return *this;
    }
    bool operator!=(const Iterator &other) const
    {
        return m_element.m_pNode != other.m_element.m_pNode;
    }

private:
    XmlElement m_element;
};

inline XmlElement::Iterator XmlElement::begin() const
{
    return Iterator(firstChild());
}

inline XmlElement::Iterator XmlElement::end() const
{
    return Iterator(XmlElement());
}
