#pragma once

#include "nodes/zuvidenode.h"

/// Masks of node classes that many rules treat alike.
namespace NodeClasses {

/// What has a type definition.
constexpr int Instances = ZuVideNode::Object | ZuVideNode::Variable;
/// What a type declares and its instances get.
constexpr int Members = Instances | ZuVideNode::Method;
/// What has a value.
constexpr int Values = ZuVideNode::Variable | ZuVideNode::VariableType;
/// The types of instances.
constexpr int InstanceTypes = ZuVideNode::ObjectType | ZuVideNode::VariableType;
constexpr int Types = InstanceTypes | ZuVideNode::ReferenceType | ZuVideNode::DataType;

} // namespace NodeClasses
