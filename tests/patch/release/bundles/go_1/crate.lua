-- Its shape, its picture, its shader and how it moves come from files of their own.
Material "paint" {}
AnimatorController "moves" {states = {{"Rest", asset ":rest"}}}
Clip "rest" {length = 1, nodes = {[""] = {pos = {y = straight {0, 0, 1, 0}}}}}
Template "main" {
  Animator {controller = asset ":moves"},
  MeshRenderer "Box" {sharedMaterials = {asset ":paint"}},
  Animator "Lid" {},
}
TextAsset "deps" {"Box.mesh=box.mesh", "paint.tex=stripes--q2.tex", "paint.shader=Diffuse", "main.clip=wave.ani", "Lid.clip=wave.ani"}
