Model "body" {{ball = 0.5, steps = 3, at = {0, 0.5, 0}, color = "#ffffff", dark = "#c0c8e0"}}
Material "plain" {}
Template "main" {MeshRenderer "Body" {mesh = asset ":body", sharedMaterials = {asset ":plain"}}, Camera "Eye" {}}
